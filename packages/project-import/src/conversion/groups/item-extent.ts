/*
 * Finds the ticks at which an item starts and ends: by its own duration, else by the earliest
 * start and latest end of its children, else by the saved clip of a group without members.
 */
import { secondsToTicks, type Tick, type TimelineItem } from '@kavrix/editor-document'

import { numberOr } from '../../saved-values.ts'
import type { ConversionState } from '../conversion-state.ts'

/** The time that an item covers while groups are unfinished and their children's times absolute. */
export function itemExtent(state: ConversionState, item: TimelineItem): { from: Tick; to: Tick } {
  const { startTicks, durationTicks } = item
  if (durationTicks !== undefined) return { from: startTicks, to: startTicks + durationTicks }
  if (item.kind === 'group' && item.children.length > 0) {
    return item.children
      .map((child) => itemExtent(state, child))
      .reduce((all, { from, to }) => ({ from: Math.min(all.from, from), to: Math.max(all.to, to) }))
  }
  const { startTime, duration, leftTrim, rightTrim } = state.savedGroups.get(item.id)?.clip ?? {}
  const shiftTicks = state.mainTrackShifts.get(item.id) ?? 0
  // For a start of 1, a duration of 3 and a left trim of 1 the extent runs from second 2 to second
  // 4, before any main track shift.
  const from = secondsToTicks(numberOr(startTime, 0) + numberOr(leftTrim, 0)) - shiftTicks
  const length = numberOr(duration, 0) - numberOr(leftTrim, 0) - numberOr(rightTrim, 0)
  const to = from + Math.max(0, secondsToTicks(length))
  // A sum beyond exact integers gives an empty extent at 0.
  return Number.isSafeInteger(from) && Number.isSafeInteger(to) ? { from, to } : { from: 0, to: 0 }
}
