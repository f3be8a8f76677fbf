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
 * A clip cut out of another with the captions that belong to it. A bound that lay inside the old clip
 * and is behind the new one's edge gives way to that edge, so that no part captions another's speech.
 */
export function withFittingCaptions(item: TimelineItem, original: TimelineItem): TimelineItem {
  if (item.kind !== 'video' || original.kind !== 'video' || !item.captioned) return item
  const captioned = fitCaptionSpan(item.captioned, contentSpanOf(item), contentSpanOf(original))
  return captioned === item.captioned ? item : { ...item, captioned }
}

function fitCaptionSpan(captioned: CaptionOverride, part: Span, whole: Span): CaptionOverride {
  const fit = (bound: Tick | undefined, ownEdge: Tick, otherEdge: Tick): Tick | undefined => {
    const wasInside = bound !== undefined && bound >= whole.from && bound <= whole.to
    const isInside = bound !== undefined && bound >= part.from && bound <= part.to
    if (!wasInside || isInside) return bound
    const isBehindOwnEdge = ownEdge < otherEdge ? bound < ownEdge : bound > ownEdge
    return isBehindOwnEdge ? undefined : otherEdge
  }
  const fromTicks = fit(captioned.fromTicks, part.from, Math.round(part.to))
  const toTicks = fit(captioned.toTicks, part.to, part.from)
  const isSame = fromTicks === captioned.fromTicks && toTicks === captioned.toTicks
  return isSame ? captioned : mergeFields(captioned, { fromTicks, toTicks })
}
