/*
 * Turns a list of kept source ranges into the clips of the main row, and keeps what falls outside
 * them so that it can return. The ranges become ordered spans in ticks, the whole film is divided
 * at their borders, pieces that meet again are joined, and the kept ones are laid out from tick
 * zero. Cut pieces come back beside the film and name their neighbours by id, which is why ids are
 * settled before either result is built.
 */
import {
  allLayers,
  type CutMaterial,
  type EditorDocument,
  itemDurationTicks,
  secondsToTicks,
  type Tick,
  type TimelineItem,
  type VideoClip,
  walkItems,
} from '@kavrix/editor-document'

import { isKept, joinedPieces, type Piece } from './joined-pieces.ts'
import { isOfMainVideo, type KeptRange, storedMainTranscript } from './main-video.ts'
import { cutMaterialOf, frameTicksOf } from './rows.ts'
import {
  clipsOfScene,
  dividedBy,
  type FilmPart,
  isScene,
  scenesOf,
  type SourceSpan,
  withClips,
} from './scenes.ts'
import { wholeFilmOf } from './whole-film.ts'

type CutScene = CutMaterial['scenes'][number]

/** The main row that plays the ranges and nothing else of its video, and what it then lacks. */
export function mainClipsForRanges(
  document: EditorDocument,
  ranges: readonly KeptRange[],
): { film: FilmPart[]; cut: CutScene[] } {
  const frame = frameTicksOf(document)
  const spans = spansOf(ranges, frame)
  const { parts, torn } = wholeFilmOf(document, spans)
  const divided = parts.flatMap((part): Piece[] => {
    // A part that is no scene cannot be divided by source time; index 0 makes it count as kept,
    // whatever the ranges are.
    const pieces = isScene(part) ? dividedBy(part, spans, frame) : [{ part, spanIndex: 0 }]
    return pieces.map((piece) => ({ ...piece, isTorn: torn.has(part) }))
  })
  const joined = joinedPieces(divided, storedMainTranscript(document) ?? [], frame)
  const pieces = withLastTransitionCut(withOwnIds(document, joined))
  // What was cut from another video returns only when that is the main one again.
  const isOfFilm = isOfMainVideo(document)
  const others = cutMaterialOf(document).scenes.filter(({ clip }) => !isOfFilm(clip))
  return { film: laidEndToEnd(pieces), cut: [...cutScenesOf(pieces), ...others] }
}

/** In source order. Where ranges only touch, a scene is divided; where they overlap, it is not. */
function spansOf(ranges: readonly KeptRange[], frame: Tick): SourceSpan[] {
  const spans: SourceSpan[] = []
  for (const { startTime, endTime } of ranges.toSorted((a, b) => a.startTime - b.startTime)) {
    const span = { start: secondsToTicks(startTime), end: secondsToTicks(endTime) }
    const last = spans.at(-1)
    // Only an overlap of more than half a frame merges two ranges. With a frame of 40 ticks and a
    // span ending at 1000, a start at 979 extends that span, while one at 980 opens a new one.
    if (last && span.start < last.end - frame / 2) last.end = Math.max(last.end, span.end)
    else spans.push(span)
  }
  return spans
}

/** The first kept piece of a clip keeps its id; the others get one that nothing else has. */
function withOwnIds(document: EditorDocument, pieces: readonly Piece[]): Piece[] {
  const { project } = document
  const replaced = new Set<TimelineItem>(scenesOf(document).flatMap(clipsOfScene))
  const rows = [...allLayers(project), ...cutMaterialOf(document).layers]
  const others = rows.flatMap(({ clips }) => clips.filter((clip) => !replaced.has(clip)))
  const scenes = pieces.flatMap(({ part }) => (isScene(part) ? clipsOfScene(part) : []))
  const known = new Set([...walkItems(others)].map(({ item }) => item.id))
  for (const { id } of scenes) known.add(id)

  const used = new Set<string>()
  function ownIdOf(id: string, spanIndex: number): string {
    let [ownId, number] = [id, Math.max(0, spanIndex)]
    // A repeated id counts up from its span's index: a second "a" in span 2 becomes "a-2", or
    // "a-3" if that is taken. Cut pieces count from 0.
    if (used.has(id)) while (known.has(ownId)) ownId = `${id}-${number++}`
    known.add(ownId)
    used.add(ownId)
    return ownId
  }
  // Kept pieces are named first, so a cut piece earlier in the film cannot take their id. The map
  // leads back to film order.
  const renamed = new Map(
    [...pieces.filter(isKept), ...pieces.filter((piece) => !isKept(piece))].map((piece) => {
      const rename = (clip: VideoClip) => ({ ...clip, id: ownIdOf(clip.id, piece.spanIndex) })
      return [piece, isScene(piece.part) ? withClips(piece.part, rename) : piece.part]
    }),
  )
  return pieces.map((piece) => ({ ...piece, part: renamed.get(piece)! }))
}

/** The last scene has nothing to give way to when what followed it is cut. */
function withLastTransitionCut(pieces: readonly Piece[]): Piece[] {
  const index = pieces.findLastIndex((piece) => isKept(piece) && isScene(piece.part))
  const [last, next] = [pieces[index]?.part, pieces[index + 1]]
  if (!isScene(last) || !next || isKept(next) || !isScene(next.part)) return [...pieces]
  const { transitionOut: transitionIn, ...clip } = last.clip
  // The transition is stored only on a cut part that is the start of its scene.
  const cut = transitionIn && next.part.isStart ? { ...next.part, transitionIn } : next.part
  return pieces
    .with(index, { ...pieces[index]!, part: { ...last, clip } })
    .with(index + 1, { ...next, part: cut })
}

function laidEndToEnd(pieces: readonly Piece[]): FilmPart[] {
  let startTicks = 0
  return pieces.filter(isKept).map(({ part }) => {
    const placed = isScene(part)
      ? withClips(part, (clip) => ({ ...clip, startTicks }))
      : { clip: { ...part.clip, startTicks } }
    // The clips of a scene all start together, so time advances once per part, by the length of
    // its main clip.
    startTicks += itemDurationTicks(part.clip)
    return placed
  })
}

function cutScenesOf(pieces: readonly Piece[]): CutScene[] {
  // Cut pieces in a row share `after`, but `before` is the direct neighbour. For kept A, cut B and
  // C, kept D: B lies between A and C, C between A and D.
  let after: string | undefined
  return pieces.flatMap((piece, index) => {
    if (!isKept(piece) && isScene(piece.part)) {
      return { ...piece.part, after, before: pieces[index + 1]?.part.clip.id }
    }
    after = piece.part.clip.id
    return []
  })
}
