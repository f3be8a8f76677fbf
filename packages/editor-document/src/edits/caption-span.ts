import type { CaptionOverride } from '../captions/index.ts'
import type { TimelineItem } from '../items/index.ts'
import type { Tick } from '../time.ts'
import { mergeFields } from './merge-fields.ts'

type Span = { from: Tick; to: Tick }

function contentSpanOf(item: TimelineItem & { kind: 'video' }): Span {
  const from = item.contentInTicks
  return { from, to: from + item.durationTicks * (item.speed ?? 1) }
}

/**
 * A clip cut out of another with the captions that belong to it: a bound that was cut off with the
 * rest gives way to the clip's own edge, so that no part captions another's speech.
 */
export function withFittingCaptions(item: TimelineItem, original: TimelineItem): TimelineItem {
  if (item.kind !== 'video' || original.kind !== 'video' || !item.captioned) return item
  const { fromTicks, toTicks } = item.captioned
  const kept = contentSpanOf(item)
  const whole = contentSpanOf(original)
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
