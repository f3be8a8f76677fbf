import { expect, test } from 'vitest'

import { teaserFlashAlpha } from './teaser-flash.ts'

test('a flash rises shortly before the teaser ends, and falls more slowly', () => {
  const flash = { startTime: 6, endTime: 9, transition: 'flash' } as const
  const alphas = [2.9, 2.96, 3, 3.15, 3.31].map((time) => teaserFlashAlpha(flash, time))
  expect(alphas).toEqual([0, expect.closeTo(0.5), 1, expect.closeTo(0.5), 0])
  expect(teaserFlashAlpha({ ...flash, transition: 'cut' }, 3)).toBe(0)
  expect(teaserFlashAlpha(null, 3)).toBe(0)
})
