import { REPLIES } from '../assistant/replies.ts'

export type Moment = { title: string; startMs: number; endMs: number; score: number }

const LONGEST_MS = 45_000
const SHORTEST_MS = 3_000
const TEASER_MS = 8_000

/**
 * Moments spread evenly over a video. A short video holds fewer of them than were asked for.
 */
export function momentsOf(durationMs: number, count: number): Moment[] {
  const held = Math.max(1, Math.min(count, Math.floor(durationMs / SHORTEST_MS)))
  const stride = durationMs / held
  const length = Math.min(stride * 0.8, LONGEST_MS)
  return Array.from({ length: held }, (_, index) => {
    const startMs = Math.round(index * stride + (stride - length) / 2)
    return {
      title: REPLIES.momentTitles[index % REPLIES.momentTitles.length]!,
      startMs,
      endMs: Math.round(startMs + length),
      score: Math.max(55, 96 - index * 5),
    }
  })
}

export const teaserOf = (durationMs: number): Moment => ({
  ...momentsOf(durationMs, 1)[0]!,
  startMs: Math.round(durationMs / 3),
  endMs: Math.round(Math.min(durationMs, durationMs / 3 + TEASER_MS)),
})
