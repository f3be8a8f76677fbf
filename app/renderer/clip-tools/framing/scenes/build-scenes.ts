/*
 * Turns face detections into scenes, each a span of the source with the subject seen in it. Faces
 * are judged first, over all frames at once; the range is then divided at the cuts, and each shot
 * again where its certain faces change. Every span is described twice, with and without the
 * doubtful faces, to learn whether the doubt matters. The refining steps run last, on the merged
 * scenes.
 */
import {
  areAlikeInHeight,
  type FaceBox,
  type FaceFrame,
  type FaceVerdicts,
  isProminentFace,
  judgeFaceTracks,
  sameArrangement,
  sameRow,
  topFaces,
  type Verdict,
} from '../faces/index.ts'
import { describeInterval } from './describe-interval.ts'
import { carryFacecamOverlays, demoteWeakFaceScenes, mergeScenes } from './refine-scenes.ts'
import { framesDuring, type SceneFraming, type SourceSpan } from './scene-framing.ts'
import type { SceneRules } from './scene-rules.ts'

/** Gives scenes that cover the range without a gap. The cuts may lie outside it. */
export type SceneBuilder = (
  frames: readonly FaceFrame[],
  cuts: readonly number[],
  end: number,
  start?: number,
) => SceneFraming[]

/**
 * Keeps the faces with a wanted verdict, in their given order. If there are none, the rules accept
 * or refuse the lone large faces as a group; otherwise such a face joins only if it is in a row
 * with somebody chosen.
 */
function chooseFaces(
  faces: readonly FaceBox[],
  wanted: readonly Verdict[],
  verdicts: FaceVerdicts,
  rules: SceneRules,
): FaceBox[] {
  const chosen = faces.filter((face) => wanted.some((verdict) => verdicts[verdict].has(face)))
  const alone = faces.filter((face) => verdicts.alone.has(face) && !chosen.includes(face))
  if (chosen.length === 0) return rules.acceptsAlone(alone) ? alone : []
  return [...chosen, ...alone.filter((face) => chosen.some((person) => sameRow(face, person)))]
}

/** One person may walk about; several must keep their places. */
function sameFraming(a: readonly FaceBox[], b: readonly FaceBox[]): boolean {
  const isOnePerson =
    a.length === 1 && b.length === 1 && isProminentFace(a[0]!) === isProminentFace(b[0]!)
  if (!isOnePerson && !sameArrangement(a, b)) return false
  const others = topFaces(b)
  // Both ways to get here ensure equally many faces, so every slot has a counterpart. Even one
  // person who walks about must stay within a factor of 1.5 in height.
  return topFaces(a).every((face, slot) => areAlikeInHeight(face, others[slot]!, 1.5))
}

/** Where the faces change within a shot, and stay changed for two frames. */
function faceCuts(frames: readonly FaceFrame[]): number[] {
  const cuts: number[] = []
  let reference = frames[0]?.faces ?? []
  // The last frame is left out, as no later frame could confirm a change there.
  for (let index = 1; index < frames.length - 1; index++) {
    const { time, faces } = frames[index]!
    // The reference stays the frame that opened the stretch, so a single odd frame is ignored
    // while a slow drift still adds up to a cut.
    if (sameFraming(reference, faces) || !sameFraming(faces, frames[index + 1]!.faces)) continue
    // The change happened somewhere between two frames: for frames at 4 and 4.5 seconds the cut is
    // put at 4.25.
    cuts.push((frames[index - 1]!.time + time) / 2)
    reference = faces
  }
  return cuts
}

function divideSpan({ start, end }: SourceSpan, cuts: readonly number[]): SourceSpan[] {
  // Cuts at the very start or end are dropped, as they would make empty spans. From 0 to 10 with
  // cuts at 0, 4 and 10, the spans are 0 to 4 and 4 to 10.
  const starts = [start, ...cuts.filter((cut) => cut > start && cut < end)]
  return starts.map((from, index) => ({ start: from, end: starts[index + 1] ?? end }))
}

export function createSceneBuilder(rules: SceneRules): SceneBuilder {
  return (frames, cuts, end, start = 0) => {
    const verdicts = judgeFaceTracks(frames, cuts, rules.cornerSupport)
    // Only the lists are new. The face objects stay the same, or their verdicts could not be
    // found.
    const framesWith = (...wanted: Verdict[]) =>
      frames.map((frame) => ({
        ...frame,
        faces: chooseFaces(frame.faces, wanted, verdicts, rules),
      }))
    const strict = framesWith('people')
    const wide = framesWith('people', 'unsure', 'alone')

    const intervals = divideSpan({ start, end }, cuts)
      .flatMap((shot) => divideSpan(shot, faceCuts(framesDuring(strict, shot))))
      .map((span) => {
        const seen = framesDuring(strict, span)
        const subject = describeInterval(seen, rules)
        const doubted = describeInterval(framesDuring(wide, span), rules)
        // Doubtful faces leave a scene sure as long as they change neither its kind nor its number
        // of faces.
        const isSure =
          doubted.kind === subject.kind && doubted.faces.length === subject.faces.length
        return { ...span, ...subject, isSure, hasFrames: seen.length > 0 }
      })
    return carryFacecamOverlays(demoteWeakFaceScenes(mergeScenes(intervals), frames, end, rules))
  }
}
