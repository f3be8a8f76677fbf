import type { ClipLength } from '../requests/index.ts'

/** Where nobody asks for another one. */
export const USUAL_LENGTHS = {
  clip: { leastMs: 3_000, bestMs: 30_000, mostMs: 60_000 },
  short: { leastMs: 8_000, bestMs: 20_000, mostMs: 30_000 },
  summary: { leastMs: 20_000, bestMs: 40_000, mostMs: 60_000 },
  teaser: { leastMs: 4_000, bestMs: 7_000, mostMs: 12_000 },
} satisfies Record<string, ClipLength>

const SHORT = /\b(?:short|quick|snappy) (?:\S+ )?(?:clips?|ones?|videos?|reels?|moments?|bits?)\b/i

/** "Three short clips" tell a length, though no number. */
export const lengthMeantIn = (request: string): ClipLength | undefined =>
  SHORT.test(request) ? USUAL_LENGTHS.short : undefined

/** Clips leave something of a short video for one another. */
const MOST_OF_SHARE = 0.8

export const usualClipMsOf = (videoMs: number, count: number): number =>
  Math.min(USUAL_LENGTHS.clip.bestMs, (videoMs / count) * MOST_OF_SHARE)
