import {
  clipInLookOf,
  type EditorDocument,
  joinedClip,
  looksAlike,
  mainRowOf,
  mergeFields,
  partOfClip,
  type Tick,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

import { FRAME_TICKS } from '../../projects/document-time.ts'
import type { Versions } from './clip-versions.ts'
import { withOwnWords } from './own-letters.ts'

/** The shots of a clip that come from the same film as this one */
const shotsBeside = ({ video }: VideoClip, document: EditorDocument): VideoClip[] =>
  (mainRowOf(document)?.clips ?? [])
    .filter((item) => item.kind === 'video')
    .filter((each) => each.video.assetId === video.assetId)

const endOf = ({ contentInTicks, durationTicks, speed = 1 }: VideoClip): Tick =>
  contentInTicks + durationTicks * speed

const isSeenIn = (shot: VideoClip, other: VideoClip): boolean =>
  Math.min(endOf(shot), endOf(other)) - Math.max(shot.contentInTicks, other.contentInTicks) >=
  FRAME_TICKS

/** The one that shows a moment of the film, or else comes nearest to it; a teaser stands before the shot itself. */
function shotAt(ticks: Tick, shots: VideoClip[]): VideoClip | undefined {
  const awayFrom = (shot: VideoClip): Tick =>
    Math.max(0, shot.contentInTicks - ticks, ticks + 1 - endOf(shot))
  const nearest = Math.min(...shots.map(awayFrom))
  return shots.findLast((shot) => awayFrom(shot) === nearest)
}

/** A shot, divided where others begin */
function partsOf(shot: VideoClip, others: VideoClip[]): VideoClip[] {
  const starts = others
    .map(({ contentInTicks }) => (contentInTicks - shot.contentInTicks) / FRAME_TICKS)
    .map((frames) => Math.round(frames) * FRAME_TICKS)
    .filter((start) => start > 0 && start < shot.durationTicks)
  const cuts = [...new Set([0, ...starts, shot.durationTicks])].toSorted(
    (one, other) => one - other,
  )
  return cuts.slice(1).map((end, at) => partOfClip(shot, cuts[at]!, end))
}

function joined(parts: VideoClip[], part: VideoClip): VideoClip[] {
  const last = parts.at(-1)
  const whole = last && joinedClip(last, part)
  return whole ? [...parts.slice(0, -1), whole] : [...parts, part]
}

/**
 * The framing, colours and sound that somebody has given a shot by hand are theirs also in the clip that takes the
 * place of theirs, for as long as that shows the shot. In another shape it is framed anew.
 */
export function keepOwnShots(next: EditorDocument, { made, own }: Versions): void {
  const { display, captions } = next.project
  const { width, height } = own.project.display
  const isInShape = display.width === width && display.height === height

  const asLeft = (part: VideoClip): VideoClip => {
    const [was, is] = [made, own].map((each) =>
      shotAt(part.contentInTicks, shotsBeside(part, each)),
    )
    const look = !is || (was && looksAlike(was, is)) ? part : clipInLookOf(part, is)
    const { transform, crop, zoom, layout, backdrop, animation } = isInShape ? look : part
    const heard = captions?.transcripts[part.video.assetId] ?? []
    const words = is?.captioned?.words && withOwnWords(heard, is.captioned.words)
    const captioned = part.captioned && look.captioned && mergeFields(look.captioned, { words })
    const framing = { transform, crop, zoom, layout, backdrop, animation }
    return mergeFields(look, { ...framing, captioned })
  }

  const row = mainRowOf(next)!
  const shots = row.clips.flatMap((shot): TimelineItem[] => {
    if (shot.kind !== 'video') return [shot]
    const left = shotsBeside(shot, own)
    if (!left.some((each) => isSeenIn(shot, each))) return [shot]
    return partsOf(shot, left).map(asLeft).reduce(joined, [])
  })
  row.clips = shots.map((shot, at) => ({ ...shot, id: `shot-${at + 1}` }))
  const known = new Set([...made.media, ...next.media].map(({ id }) => id))
  next.media.push(...own.media.filter(({ id }) => !known.has(id)))
}
