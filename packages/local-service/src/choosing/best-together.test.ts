/*
 * Checks that bestTogether shares out options for the highest total, first on two small cases
 * worked out by hand, then on random tables against a search through every possible sharing.
 */
import { expect, test } from 'vitest'

import { bestTogether } from './index.ts'

/** The most that any way to share out the options is worth, where each takes one of them */
function most(worths: number[][], taken: number[] = []): number {
  const [own, ...others] = worths
  if (!own) return 0
  return Math.max(
    ...own.map((worth, at) =>
      taken.includes(at) ? -Infinity : worth + most(others, [...taken, at]),
    ),
  )
}

test('whoever can do without the best option leaves it to another one', () => {
  // Taking 10 first leaves 1, which makes 11; giving way makes 9 + 8 = 17.
  const worths = [
    [10, 9, 0],
    [8, 1, 0],
  ]
  expect(bestTogether(worths)).toEqual([1, 0])
})

test('where there are too few options, whoever needs them least gets none', () => {
  expect(bestTogether([[3], [5], [4]])).toEqual([undefined, 0, undefined])
})

test('no other way to share them out is worth more', () => {
  // A fixed seed repeats the same tables in every run.
  let seed = 5
  const random = (): number => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647
  for (let round = 0; round < 50; round++) {
    const worths = Array.from({ length: 4 }, () => Array.from({ length: 5 }, () => 10 * random()))
    const found = bestTogether(worths)
    expect(new Set(found).size).toBe(worths.length)
    const sum = found.reduce<number>((all, option, at) => all + worths[at]![option!]!, 0)
    // Four bidders with a step of 0.01 may miss the best sum by about 0.04, hence the margin.
    expect(sum).toBeGreaterThan(most(worths) - 0.1)
  }
})
