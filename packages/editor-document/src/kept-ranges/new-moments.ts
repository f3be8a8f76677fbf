import { type EditorDocument, ticksToSeconds, type VideoClip } from '../index.ts'
import { type ClipFraming, reframe, reframingLike } from './clip-framing.ts'
import { contentEndOf, cutClips, mainAssetClips } from './main-video.ts'

/** In seconds of the main video's content */
type Span = { start: number; end: number }

export type FilmedShots<Shot extends Span> = {
  shots: readonly Shot[]
  /** For a moment in a shot of which the clip has shown nothing before */
  framingFor: (moment: Span, shot: Shot) => ClipFraming
}

/** Less of a scene is only a cut that lies beside the border of two shots. */
const LEAST_SECONDS = 0.3

const spanOf = (clip: VideoClip): Span => ({
  start: ticksToSeconds(clip.contentInTicks),
  end: ticksToSeconds(contentEndOf(clip)),
})
const middleOf = ({ start, end }: Span): number => (start + end) / 2

/** Whether one shows something of the other */
function isSeenIn(one: Span, { start, end }: Span): boolean {
  const overlap = Math.min(end, one.end) - Math.max(start, one.start)
  return overlap >= Math.min(LEAST_SECONDS, (end - start) / 2)
}

/**
 * Moments that a clip takes in come with the framing of its nearest scene, which in another shot
 * may halve the faces. They get that of a scene in their own shot, else one of their own. What was cut returns as
 * it was framed.
 */
export function frameTakenIn<Shot extends Span>(
  before: EditorDocument,
  after: EditorDocument,
  { shots, framingFor }: FilmedShots<Shot>,
): EditorDocument {
  const [shown, cut] = [mainAssetClips(before), cutClips(before)]
  const reframings = mainAssetClips(after).flatMap((clip) => {
    const moment = spanOf(clip)
    const middle = middleOf(moment)
    const shot = shots.find(({ start, end }) => start <= middle && middle < end)
    if (!shot || [...shown, ...cut].some((old) => isSeenIn(spanOf(old), moment))) return []
    const awayFrom = (old: VideoClip): number => Math.abs(middleOf(spanOf(old)) - middle)
    const nearestOf = (clips: readonly VideoClip[]): VideoClip | undefined =>
      clips
        .filter((old) => isSeenIn(spanOf(old), shot))
        .toSorted((one, other) => awayFrom(one) - awayFrom(other))[0]
    // What is cut may have been framed before the rest of its shot was framed anew.
    const sibling = nearestOf(shown) ?? nearestOf(cut)
    return sibling
      ? [reframingLike(sibling, before, clip)]
      : [{ clip, framing: framingFor(moment, shot) }]
  })
  return reframe(after, reframings)
}
