import type { CaptionOverride } from '../captions/index.ts'
import type { TimelineItem, VideoClip } from '../items/index.ts'
import type { Tick } from '../time.ts'
import { mergeFields } from './merge-fields.ts'

type Span = { from: Tick; to: Tick }

function contentSpanOf(item: VideoClip): Span {
  const from = item.contentInTicks
  return { from, to: from + item.durationTicks * (item.speed ?? 1) }
}

/**
 * A trimmed clip with the captions that belong to it: a bound that was cut off with the rest gives
 * way to the clip's own edge.
 */
export function withFittingCaptions(item: TimelineItem, original: TimelineItem): TimelineItem {
  if (item.kind !== 'video' || original.kind !== 'video') return item
  return fitCaptions(item, contentSpanOf(item), contentSpanOf(original))
}

/**
 * The two parts of a clip, neither of which captions the speech of the other. Captions that ran on
 * past an end of the clip stay with the part that has that end.
 */
export function withDividedCaptions(left: TimelineItem, right: TimelineItem): TimelineItem[] {
  if (left.kind !== 'video' || right.kind !== 'video') return [left, right]
  const everything = { from: -Infinity, to: Infinity }
  return [
    fitCaptions(left, { ...everything, to: contentSpanOf(left).to }, everything),
    fitCaptions(right, { ...everything, from: right.contentInTicks }, everything),
  ]
}

function fitCaptions(item: VideoClip, kept: Span, whole: Span): VideoClip {
  if (!item.captioned) return item
  const { fromTicks, toTicks } = item.captioned
  const isCutOff = (bound: Tick | undefined): bound is Tick =>
    bound !== undefined && isWithin(bound, whole) && !isWithin(bound, kept)
  const changes: Pick<CaptionOverride, 'fromTicks' | 'toTicks'> = {}
  // A part without captions keeps an empty span: without bounds it would be captioned whole.
  if (isCutOff(fromTicks)) {
    changes.fromTicks = fromTicks < kept.from ? undefined : Math.round(kept.to)
  }
  if (isCutOff(toTicks)) changes.toTicks = toTicks > kept.to ? undefined : kept.from
  if (Object.keys(changes).length === 0) return item
  return { ...item, captioned: mergeFields(item.captioned, changes) }
}

function isWithin(ticks: Tick, { from, to }: Span): boolean {
  return from <= ticks && ticks <= to
}
