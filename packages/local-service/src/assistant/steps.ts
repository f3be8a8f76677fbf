import { USUAL_LENGTHS, usualClipMsOf } from '../choosing/index.ts'
import { askedOf, type Step, withAddition } from '../requests/index.ts'
import type { Wish } from './wish.ts'

/** What there is now: how long the videos are, and the results that were made of them. */
type Present = { videoMs: number; resultMs?: number }

/** Numbers and lengths that people ask for. */
const COUNTS = [1, 2, 3, 5, 8, 10, 15, 20, 30]
const SECONDS = [5, 10, 15, 20, 30, 45, 60, 90, 120, 180]
/** A smaller difference is hardly noticed. */
const NOTICEABLE = 1.3

const nextIn = (values: number[], step: Step, from: number): number | undefined =>
  step === 'less'
    ? values.findLast((value) => value <= from / NOTICEABLE)
    : values.find((value) => value >= from * NOTICEABLE)

function usualMsOf({ goal, request, count = 1 }: Wish, videoMs: number): number {
  if (goal === 'TEASER') return USUAL_LENGTHS.teaser.bestMs
  return askedOf(request).isSummary
    ? Math.min(USUAL_LENGTHS.summary.bestMs, videoMs)
    : usualClipMsOf(videoMs, count)
}

function lengthAfter(step: Step, wish: Wish, { videoMs, resultMs }: Present): number | undefined {
  const { length, isSummary } = askedOf(wish.request)
  // Clips say nothing of how long a teaser is, but a summary is to be shorter than the whole.
  const isLike = wish.made === wish.goal || (wish.made === 'EDIT' && isSummary)
  const madeMs = isLike ? resultMs : undefined
  const plannedMs = length?.bestMs ?? madeMs ?? usualMsOf(wish, videoMs)
  const furthest = step === 'less' ? Math.min : Math.max
  return nextIn(SECONDS, step, furthest(plannedMs, madeMs ?? plannedMs) / 1_000)
}

/** "Make this film shorter" leaves about so much of it. */
const USUAL_SHARE = 1 / 3
const LONG_MS = 90_000
/** A summary lasts no longer. */
const LONGEST_MS = 1_800_000

/** To 5 seconds, or to whole minutes where it is long. */
function lengthOfShare(share: number, filmMs: number): string {
  const ms = Math.min(LONGEST_MS, share * filmMs)
  const step = ms > LONG_MS ? 60 : 5
  const seconds = Math.max(step, Math.round(ms / 1_000 / step) * step)
  return seconds % 60 === 0 ? `about ${seconds / 60} minutes` : `about ${seconds} seconds`
}

/** A whole film that is to be shorter tells how long it will be. */
function asShorterFilm(wish: Wish, { videoMs, resultMs }: Present): Wish | undefined {
  const { length, isSummary } = askedOf(wish.request)
  const filmMs = wish.made === 'EDIT' ? (resultMs ?? videoMs) : videoMs
  if (!wish.shortening || !isSummary || length || filmMs === Infinity) return undefined
  const told = lengthOfShare(wish.shortening.share ?? USUAL_SHARE, filmMs)
  return { ...wish, request: withAddition(wish.request, told) }
}

/** Who wants "fewer" or "longer" ones gets a number and a length that they can see in the plan. */
export function afterSteps(wish: Wish, present: Present): Wish {
  const { steps = {}, goal, count, request } = wish
  if (!goal || goal === 'EDIT') return wish
  const film = asShorterFilm(wish, present)
  if (film) return film
  const seconds = steps.length && lengthAfter(steps.length, wish, present)
  return {
    ...wish,
    count: (steps.count && count && nextIn(COUNTS, steps.count, count)) || count,
    request: seconds ? withAddition(request, `about ${seconds} seconds`) : request,
  }
}
