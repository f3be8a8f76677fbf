import { USUAL_LENGTHS } from '../../choosing/index.ts'
import { askedOf } from '../../requests/index.ts'
import type { Wish } from '../wish.ts'

/** The two figures of a plan, or of what was made of it. */
export type PlanFigures = {
  count: number
  lengthMs: number
  /** One teaser or summary: every number that is said of it is a length. */
  isOne: boolean
}

const USUAL_CLIP_MS = 30_000
const FEW = 3

export function planFiguresOf({ goal, request, count = FEW, madeMs }: Wish): PlanFigures {
  const { length, isSummary } = askedOf(request, count)
  const usualMs = goal === 'TEASER' ? USUAL_LENGTHS.teaser.bestMs : USUAL_CLIP_MS
  return {
    count,
    lengthMs: madeMs ?? length?.bestMs ?? (isSummary ? USUAL_LENGTHS.summary.bestMs : usualMs),
    isOne: goal === 'TEASER' || isSummary,
  }
}
