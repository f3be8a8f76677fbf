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
 * A clip cut out of another with the captions that belong to it: what lay beyond a cut edge is gone,
 * so that no part captions another's speech. Past an edge that stayed, captions may still run on.
 */
export function withFittingCaptions(item: TimelineItem, original: TimelineItem): TimelineItem {
  if (item.kind !== 'video' || original.kind !== 'video' || !item.captioned) return item
  const { fromTicks, toTicks } = item.captioned
  const kept = keptSpanOf(contentSpanOf(item), contentSpanOf(original))
  const changes: Pick<CaptionOverride, 'fromTicks' | 'toTicks'> = {}
  // A part without captions keeps an empty span: without bounds it would be captioned whole.
  if (fromTicks !== undefined && !isWithin(fromTicks, kept)) {
    changes.fromTicks = fromTicks < kept.from ? undefined : Math.round(kept.to)
  }
  if (toTicks !== undefined && !isWithin(toTicks, kept)) {
    changes.toTicks = toTicks > kept.to ? undefined : kept.from
  }
  if (Object.keys(changes).length === 0) return item
  return { ...item, captioned: mergeFields(item.captioned, changes) }
}

/** Unbounded where no edge moved in; at other speeds an edge that stayed may be rounded. */
function keptSpanOf(part: Span, whole: Span): Span {
  return {
    from: part.from - whole.from >= 1 ? part.from : -Infinity,
    to: whole.to - part.to >= 1 ? part.to : Infinity,
  }
}

function isWithin(ticks: Tick, { from, to }: Span): boolean {
  return from <= ticks && ticks <= to
}
