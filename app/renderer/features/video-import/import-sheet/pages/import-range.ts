/*
 * Turns typed minutes into milliseconds and back, proposes an end for the range, and checks a
 * range against limits in which null restricts nothing.
 */
import type { ImportRange } from '../../server-import/index.ts'

const MINUTE_MS = 60_000
const DEFAULT_LENGTH_MS = 60 * MINUTE_MS

export type RangeLimits = { durationMs: number | null; maxDurationMs: number | null }

/**
 * Text that is no number becomes NaN here, which importRangeError reports as 'invalid'.
 */
export const minutesToMs = (text: string): number => Math.round(Number(text) * MINUTE_MS)

export const wholeMinutesOf = (ms: number): number => Math.floor(ms / MINUTE_MS)

/**
 * The smallest of the three lengths wins: a video of 45.5 minutes without a maximum gives 45,
 * rounded down so that the end does not pass the video's.
 */
export function defaultRangeEndMinutes({ durationMs, maxDurationMs }: RangeLimits): number {
  return wholeMinutesOf(
    Math.min(durationMs ?? Infinity, maxDurationMs ?? Infinity, DEFAULT_LENGTH_MS),
  )
}

export function importRangeError(
  { startMs, endMs }: ImportRange,
  { durationMs, maxDurationMs }: RangeLimits,
) {
  // Phrased as a negated "all of these hold" because each comparison with NaN is false; testing
  // for startMs < 0 instead would let NaN through.
  if (!(startMs >= 0 && endMs > startMs && Number.isFinite(endMs))) return 'invalid'
  if (endMs > (durationMs ?? Infinity)) return 'past_end'
  return endMs - startMs > (maxDurationMs ?? Infinity) ? 'too_long' : null
}
