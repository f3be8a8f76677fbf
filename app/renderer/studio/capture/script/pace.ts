/**
 * Computes and judges speaking pace in words per minute, and suggests a pace to use next.
 */
export type PaceVerdict = 'slow' | 'almost' | 'great' | 'fast'

/** In words per minute. */
export const PACE_RANGE = { min: 130, max: 250, step: 5 }
export const RECOMMENDED_WPM = 190

const MINUTE_MS = 60_000
const CLOSE_ENOUGH_WPM = 10
const NUDGE_WPM = 15

export const wordDurationMs = (wpm: number): number => MINUTE_MS / wpm

export const paceInRange = (wpm: number): number =>
  Math.min(PACE_RANGE.max, Math.max(PACE_RANGE.min, wpm))

/**
 * Undefined stands for no measurable pace, which also keeps a zero duration out of the division.
 */
export function wordsPerMinute(wordCount: number, durationMs: number): number | undefined {
  if (wordCount <= 0 || durationMs <= 0) return undefined
  return Math.round((wordCount * MINUTE_MS) / durationMs)
}

export function paceVerdict(wpm: number): PaceVerdict {
  if (wpm < 160) return 'slow'
  if (wpm < 180) return 'almost'
  return wpm < 215 ? 'great' : 'fast'
}

export function suggestedWpm(measuredWpm?: number | null): number {
  const wpm = measuredWpm ?? RECOMMENDED_WPM
  const shortfall = RECOMMENDED_WPM - wpm
  // Within 10 of the recommended 190 the pace stays; otherwise it moves 15 towards it, so 179
  // becomes 194, and 100 becomes 115 and is then raised to 130.
  if (Math.abs(shortfall) <= CLOSE_ENOUGH_WPM) return wpm
  return paceInRange(wpm + Math.sign(shortfall) * NUDGE_WPM)
}
