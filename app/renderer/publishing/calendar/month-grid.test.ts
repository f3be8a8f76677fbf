/*
 * Checks the length of the month grid and the reading of odd month addresses.
 */
import { expect, test } from 'vitest'

import { buildMonthGrid, shownMonthOf } from './month-grid.ts'

test('a month takes as few whole weeks as hold it', () => {
  // Starts on a Monday with 28 days: four weeks from Monday, five from Sunday.
  const february = new Date(2027, 1, 1)
  expect([buildMonthGrid(february).length, buildMonthGrid(february, 'sunday').length]).toEqual([
    28, 35,
  ])
})

test.each([
  ['2026-13', new Date(2027, 0, 1)],
  ['no month', new Date(2026, 5, 1)],
])('the address %s shows a month', (from, month) => {
  expect(shownMonthOf(from, new Date(2026, 5, 20))).toEqual(month)
})
