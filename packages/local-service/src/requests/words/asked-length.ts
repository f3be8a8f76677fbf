/** How long a clip may be, and how long it had best be. */
export type ClipLength = { leastMs: number; bestMs: number; mostMs: number }

/** With the words in which a plan tells it: "up to 60 seconds". */
export type AskedLength = ClipLength & { phrase: string }

export const LONGEST_CLIP_MS = 180_000
const SHORTEST_MS = 3_000
/** "Cut this down to ten minutes" */
const LONGEST_MS = 1_800_000

const TOLD =
  /^(?:(about|up to|at most|at least) )?(?:(\d+(?:\.\d+)?) to )?(\d+(?:\.\d+)?) (seconds|minutes)$/

export const durationTold = (ms: number): string =>
  ms > 60_000 && ms % 60_000 === 0 ? `${ms / 60_000} minutes` : `${Math.round(ms / 1_000)} seconds`

/** A length in the words of a plan, as far as any video can last so long. */
export function lengthToldIn(phrase: string): AskedLength | undefined {
  const [, bound, from, amount, unit] = TOLD.exec(phrase) ?? []
  const unitMs = unit === 'minutes' ? 60_000 : 1_000
  const ms = Math.min(Number(amount) * unitMs, LONGEST_MS)
  if (!(ms >= SHORTEST_MS)) return undefined
  const fromMs = Number(from ?? 0) * unitMs
  if (fromMs > 0 && fromMs < ms) {
    const bestMs = (fromMs + ms) / 2
    return {
      phrase: `${fromMs / 1_000} to ${ms / 1_000} seconds`,
      leastMs: fromMs,
      bestMs,
      mostMs: ms,
    }
  }
  switch (bound) {
    case 'up to':
    case 'at most':
      return { phrase: `up to ${durationTold(ms)}`, leastMs: ms / 4, bestMs: ms * 0.7, mostMs: ms }
    case 'at least': {
      const mostMs = Math.min(ms * 2, Math.max(ms * 1.5, LONGEST_CLIP_MS))
      return { phrase: `at least ${durationTold(ms)}`, leastMs: ms, bestMs: ms * 1.2, mostMs }
    }
    default:
      return {
        phrase: `about ${durationTold(ms)}`,
        leastMs: ms * 0.75,
        bestMs: ms,
        mostMs: ms * 1.15,
      }
  }
}
