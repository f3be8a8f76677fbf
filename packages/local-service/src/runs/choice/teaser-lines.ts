import {
  isIn,
  lengthOf,
  rangeOf,
  speechIn,
  storySaidAround,
  type Stretch,
  titlesBySentence,
} from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { JoinedClip } from '../brief.ts'
import { type ShownPart, toldPartsOf } from '../record/taken.ts'

/** Nobody minds a teaser that is a little longer. */
const SLACK = 1.1

/**
 * How a story begins, within that time, and then the line that it is known by; one that is to make somebody curious breaks
 * off before its point.
 */
function linesOf(
  clip: JoinedClip,
  isOpen: boolean,
  lengthMs: number,
  videos: HeardVideo[],
): JoinedClip {
  const [{ mediaId } = { mediaId: '' }] = clip.parts
  const video = videos.find(({ source }) => source.mediaId === mediaId)
  if (!video) return clip
  const speech = speechIn({ videos, barred: [] }, video)
  const story = storySaidAround(speech, toldPartsOf(clip.parts))
  if (story.length < 2) return clip
  const isInPart = story.some((each) => !isIn(each, clip.parts))
  const shownMs = clip.parts.reduce((sum, part) => sum + lengthOf(part), 0)
  // Somebody has seen these lines already.
  if (isInPart && shownMs <= lengthMs * SLACK) return clip
  const rangeAt = (at: number): Stretch => rangeOf([story[at]!], speech)
  const [known] = titlesBySentence(story)
  const next = [...story.keys()].slice(1, -1)
  const kept = new Set([0])
  let leftMs = lengthMs * SLACK - lengthOf(rangeAt(0))
  const isFitting = (at: number): boolean => {
    const ms = kept.has(at) ? 0 : lengthOf(rangeAt(at))
    if (ms > leftMs) return false
    kept.add(at)
    leftMs -= ms
    return true
  }
  if (!isOpen && known) isFitting(known.sentence)
  // What comes next is only told as far as nothing is missing before it.
  next.every(isFitting)
  const places = [...kept].toSorted((one, other) => one - other)
  const parts = places.map((at, place): ShownPart => {
    const isCut = place > 0 && places[place - 1] !== at - 1
    return { mediaId, ...rangeAt(at), ...(isCut && { isCut }) }
  })
  return { ...clip, parts }
}

/** What a teaser of that length shows of each story: what one of them leaves, the next ones have. */
export function teaserLinesOf(
  clips: JoinedClip[],
  lengthMs: number,
  videos: HeardVideo[],
): JoinedClip[] {
  let leftMs = lengthMs
  return clips.map((clip, at) => {
    const count = clips.length - at
    const lines = linesOf(clip, count === 1, leftMs / count, videos)
    leftMs -= lines.parts.reduce((sum, part) => sum + lengthOf(part), 0)
    return lines
  })
}
