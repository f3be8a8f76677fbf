/*
 * Decides whether the saved main row can be the native main track and retimes it if so. The row's
 * items are split into transition covers and sequence items, the first item is drawn back to 0,
 * and one walk in time order collects gaps and faults. A fault drops the role with a report;
 * otherwise the remaining gaps are closed by moving items earlier. Those moves are also stored by
 * item id in `state.mainTrackShifts`.
 */
import {
  type Layer,
  type Tick,
  TICKS_PER_SECOND,
  ticksToSeconds,
  type TimelineItem,
  walkItems,
} from '@kavrix/editor-document'

import type { ImportIssueCode } from '../../issues/index.ts'
import { isTransitionItem } from '../assemble.ts'
import { type ConversionState, measuredClipDuration } from '../conversion-state.ts'
import { itemExtent } from '../groups/item-extent.ts'
import { savedGapOf } from '../saved-gap.ts'
import { hasFlag, rowPathOf, type SavedRow, savedSpanOf } from '../saved-rows.ts'
import { extendToNext, extendToStart } from './extend-items.ts'

/**
 * The outcome of one pass over the row. Any of the three flags costs the row its role, while gaps
 * alone can be closed.
 */
type Walk = {
  /** The empty time before an item. */
  gaps: Map<TimelineItem, Tick>
  hasEmptyItem: boolean
  missesClip: boolean
  hasOverlap: boolean
}

/**
 * The native main track runs from 0 without gaps or overlaps. Returns the main row when it could
 * be made so; otherwise the row keeps its times and loses its role.
 */
export function applyMainTrackRules(
  state: ConversionState,
  layers: readonly Layer[],
): Layer | undefined {
  const row = state.resolvedMainRow
  if (!row) return undefined
  // The row's index is used on `layers`, so that list has to keep the order of the saved rows.
  const layer = layers[row.index]!
  const { covers = [], items = [] } = Object.groupBy(layer.clips, (item) =>
    isTransitionItem(state, item) ? 'covers' : 'items',
  )
  // Has to come first: the next step takes `items[0]` for the earliest item, and the walk expects
  // starts that never go back.
  items.sort((one, other) => itemExtent(state, one).from - itemExtent(state, other).from)
  if (items[0] && items[0].kind !== 'group') extendToStart(state, items[0])

  const walk = walkGaps(state, row, items)
  if (walk.hasEmptyItem || walk.missesClip || walk.hasOverlap) {
    reportDroppedRole(state, row, walk)
    return undefined
  }
  if (walk.gaps.size > 0) closeGaps(state, items, covers, walk.gaps)
  return layer
}

function walkGaps(state: ConversionState, row: SavedRow, items: readonly TimelineItem[]): Walk {
  const walk: Walk = { gaps: new Map(), hasEmptyItem: false, missesClip: false, hasOverlap: false }
  // A transition clip covers the row and never was a part of its sequence.
  const savedSpans = row.clips
    .filter(({ clip }) => clip.type !== 'CaptionClip' && !hasFlag(clip, 'isTransitionClip'))
    .map(({ clip }) => savedSpanOf(clip, measuredClipDuration(state, clip)))
  // Both ends are exclusive, so a time that falls exactly on the edge of a saved clip does not
  // count as filled.
  const wasFilled = (ticks: Tick) =>
    savedSpans.some(
      ({ from, to }) => from * TICKS_PER_SECOND < ticks && ticks < to * TICKS_PER_SECOND,
    )

  let cursor = 0
  // The item that reaches furthest so far, not simply the one before. After items at [0, 10] and
  // [2, 5], one that starts at 12 is measured against the first, with a gap of 2.
  let reaching: TimelineItem | undefined
  for (const item of items) {
    const { from, to } = itemExtent(state, item)
    const gap = from - cursor
    if (to <= from) walk.hasEmptyItem = true
    if (gap < 0) {
      // Items that were saved apart overlap only by what snapping moved them.
      if (!reaching || savedGapOf(state, reaching, item) < 0) walk.hasOverlap = true
    } else if (gap > 0 && gap <= state.frameTicks && reaching && reaching.kind !== 'group') {
      extendToNext(state, reaching, item.id, gap)
      cursor = from
    } else if (gap > 0) {
      // Snapping a video to whole frames leaves a shorter gap, in which no clip is missing.
      if (gap > state.frameTicks && wasFilled((cursor + from) / 2)) walk.missesClip = true
      else walk.gaps.set(item, gap)
    }
    if (to >= cursor) reaching = item
    cursor = Math.max(cursor, to)
  }
  return walk
}

function closeGaps(
  state: ConversionState,
  items: readonly TimelineItem[],
  covers: readonly TimelineItem[],
  gaps: Walk['gaps'],
): void {
  const moves: { savedStart: Tick; shiftTicks: Tick }[] = []
  let shiftTicks = 0
  for (const item of items) {
    const gapTicks = gaps.get(item)
    if (gapTicks !== undefined) {
      // Shifts add up: with gaps of 100 and then 50 ticks, items after the first gap move by 100
      // and those after the second by 150.
      shiftTicks += gapTicks
      state.report({
        code: 'gapped-source-main-track',
        path: `clip:${item.id}`,
        message: `The saved main row leaves ${ticksToSeconds(gapTicks).toFixed(3)} s empty before this clip, which main plays as saved (main bug: compactMainLayerClips runs only on the next edit); native closes the gap, moving this clip and every later main-row clip with what they own (layout cells, captions, effect overlays, transitions) ${ticksToSeconds(shiftTicks).toFixed(3)} s earlier, while other rows keep their times`,
        details: { clipId: item.id, gapTicks, shiftTicks },
      })
    }
    // The start is read before the item moves, because the covers below are compared by their
    // unshifted times.
    moves.push({ savedStart: itemExtent(state, item).from, shiftTicks })
    moveEarlier(state, item, shiftTicks)
  }
  for (const cover of covers) {
    const { from } = itemExtent(state, cover)
    // A cover moves with the last item that starts no later than it does. One that starts before
    // every item stays where it is.
    moveEarlier(
      state,
      cover,
      moves.findLast(({ savedStart }) => savedStart <= from)?.shiftTicks ?? 0,
    )
  }
}

function moveEarlier({ mainTrackShifts }: ConversionState, root: TimelineItem, ticks: Tick): void {
  if (ticks === 0) return
  // For a group only the members' starts change, yet the shift is recorded under the group's id as
  // well.
  for (const { item } of walkItems([root])) {
    if (item.kind !== 'group') item.startTicks -= ticks
    mainTrackShifts.set(item.id, ticks)
  }
}

function reportDroppedRole({ report }: ConversionState, row: SavedRow, walk: Walk): void {
  const note = (code: ImportIssueCode, message: string, reason?: string) => {
    const details = { layerId: row.id, ...(reason && { reason }) }
    report({ code, path: rowPathOf(row.index), message, details })
  }
  const outcome = 'native main role omitted without retiming'
  // Runs only once the role is refused, so gaps found on the way are reported as left open.
  if (walk.gaps.size > 0) {
    note(
      'gapped-source-main-track',
      'Known main bug: the saved main row has empty time despite compactMainLayerClips, and it also overlaps or misses an omitted clip, so the gaps are not closed. Native main role omitted; partial source intervals retained without retiming.',
    )
  }
  if (walk.hasOverlap) note('overlapping-main-track', `Main-row items overlap; ${outcome}`)
  // At most one reason is given for the unresolved role, and an empty item goes before an omitted
  // clip.
  if (walk.hasEmptyItem) {
    note('main-track-role-unresolved', `A main-row item has no duration; ${outcome}`, 'empty-item')
  } else if (walk.missesClip) {
    const message = `The main row has a gap where an omitted clip was; ${outcome}`
    note('main-track-role-unresolved', message, 'omitted-clip-gap')
  }
}
