import type { CaptionOverride } from '../../captions/index.ts'
import type { TimelineItem, VideoClip } from '../../items/index.ts'
import { type Tick, TICKS_PER_SECOND } from '../../time.ts'
import { mergeFields } from '../merge-fields.ts'

type Span = { from: Tick; to: Tick }

const WORDS_MARGIN_TICKS = 60 * TICKS_PER_SECOND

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

/** A part of a cut clip without the far words of its list, which every cut would copy again. */
export function withNearbyWords<Item extends TimelineItem>(part: Item): Item {
  if (part.kind !== 'video') return part
  const words = part.captioned?.words
  if (!words) return part
  const { from, to } = contentSpanOf(part)
  const nearby = words.filter(
    ({ startTicks, endTicks }) =>
      endTicks >= from - WORDS_MARGIN_TICKS && startTicks <= to + WORDS_MARGIN_TICKS,
  )
  if (nearby.length === words.length) return part
  return { ...part, captioned: { ...part.captioned, words: nearby } }
}
