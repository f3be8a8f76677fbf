/*
 * Turns the settings of a selector into a weight for one element, and a seed into a repeatable
 * order. A range goes from position to coverage, then through its shape, then through its ease
 * bounds and amount. Noise and shuffle depend on nothing but their arguments, so any frame can be
 * evaluated on its own and gives the same result again.
 */
import { applyEasing } from '../keyframes/index.ts'
import type { RangeSelector, WigglySelector } from './text-split.ts'
import { clampFraction } from './windows.ts'

/** The weight from 0 to 1 that a range gives an element. */
export function rangeSelectorAmount(
  selector: RangeSelector,
  index: number,
  total: number,
  isExtra: boolean,
): number {
  if (total === 0) return 0
  // The first element lies at 0 percent and the last at 100. A lone element is put in the middle,
  // which also avoids dividing by zero.
  const coverage = coverageOf(selector, total === 1 ? 50 : (index / (total - 1)) * 100)
  // Zero coverage skips the shape, since `ramp_down` and `square` would turn it into 1.
  const shaped = coverage > 0 ? shapeCoverage(selector.shape, coverage) : coverage
  const { easeLow, easeHigh, amount } = selector
  // Two percentages are multiplied, hence 10,000: a full part with `easeHigh` 80 and amount 50
  // gives 0.4.
  const weigh = (part: number) =>
    clampFraction(((easeLow + part * (easeHigh - easeLow)) * amount) / 10_000)
  // The main selector has nothing to subtract from, so it inverts its coverage. An extra selector
  // returns its plain weight.
  if (!isExtra && selector.mode === 'subtract') return weigh(1 - shaped)
  return coverage <= 0 ? 0 : weigh(shaped)
}

/** How far a position, in percent of the text, lies inside the range. */
function coverageOf({ start, end, offset, feather }: RangeSelector, position: number): number {
  const low = start + offset
  const high = end + offset
  // Reversed bounds cover the span between them and ignore the feather; equal bounds cover a
  // single point.
  if (high <= low) return high <= position && position <= low ? 1 : 0
  if (feather === 0) return low <= position && position <= high ? 1 : 0
  // The feather lies outside the bounds: with a start of 50 and a feather of 50, position 25 is
  // half covered.
  return Math.min(
    clampFraction((position - low + feather) / feather),
    clampFraction((high + feather - position) / feather),
  )
}

function shapeCoverage(shape: RangeSelector['shape'], coverage: number): number {
  if (typeof shape === 'object') return applyEasing(shape.easing, coverage)
  switch (shape) {
    case 'square':
      return 1
    case 'ramp_up':
      return coverage
    case 'ramp_down':
      return 1 - coverage
    case 'triangle':
      return coverage < 0.5 ? 2 * coverage : 2 * (1 - coverage)
    case 'smooth':
      return coverage ** 2 * (3 - 2 * coverage)
  }
}

/** The weight from -1 to 1 that a noise gives an element at a time in seconds. */
export function wigglySelectorAmount(
  { minAmount, maxAmount, wigglesPerSecond, correlation, seed }: WigglySelector,
  seconds: number,
  index: number,
): number {
  const spread = 1 - clampFraction(correlation / 100)
  // Lower correlation moves neighbours apart along the same noise, up to 1.3 steps at 0.
  const position = seconds * Math.max(0, wigglesPerSecond) + index * spread * 1.3
  const step = Math.floor(position)
  const part = position - step
  const from = noise(step, seed)
  const value = from + (noise(step + 1, seed) - from) * part ** 2 * (3 - 2 * part)
  return Math.min(1, Math.max(-1, (minAmount + value * (maxAmount - minAmount)) / 100))
}

function noise(step: number, seed: number): number {
  let x = Math.imul(step ^ seed, 668_265_261)
  x = Math.imul(x ^ (x >>> 15), 2_246_822_507)
  return ((x ^ (x >>> 13)) >>> 0) / 2 ** 32
}

/** An order of the numbers below a count that is the same for the same seed. */
export function seededShuffle(count: number, seed: number): number[] {
  const order = Array.from({ length: count }, (_, index) => index)
  const draw = randomSource(seed)
  // A Fisher-Yates shuffle: `last + 1` lets an element stay in place, and counts of 0 or 1 draw
  // nothing.
  for (let last = count - 1; last > 0; last--) {
    const chosen = Math.floor(draw() * (last + 1))
    const moved = order[last]!
    order[last] = order[chosen]!
    order[chosen] = moved
  }
  return order
}

/** The Mulberry32 generator. */
function randomSource(seed: number): () => number {
  let state = seed | 0
  return () => {
    state = (state + 1_831_565_813) | 0
    let x = Math.imul(state ^ (state >>> 15), state | 1)
    x = (x + Math.imul(x ^ (x >>> 7), x | 61)) ^ x
    return ((x ^ (x >>> 14)) >>> 0) / 2 ** 32
  }
}
