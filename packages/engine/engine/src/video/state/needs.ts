import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

/** One number ranks whatever is wanted; the lower, the more urgent. */

export const NEEDED_NOW = 0
export const NOT_NEEDED = Infinity

/**
 * How far ahead frames are decoded, and their bytes read. A short video that repeats and fits the
 * budget would else have the whole timeline walked.
 */
export const DECODED_SECONDS = 10
export const READ_SECONDS = 60

export const secondsAhead = (playhead: { readonly ticks: Tick }, ticks: Tick): number =>
  (ticks - playhead.ticks) / TICKS_PER_SECOND

/** Below 1, however far ahead of its playhead a frame lies. */
export const needAhead = (playhead: { readonly ticks: Tick }, ticks: Tick): number => {
  const seconds = secondsAhead(playhead, ticks)
  return seconds / (1 + seconds)
}

/** From 1 on, below 2. */
export const needAtPlace = (place: number): number => 1 + place / (1 + place)
