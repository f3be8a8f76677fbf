/*
 * Pins the edges of the credit arithmetic: the level thresholds, the fallback total, the spend
 * warning and the calendar rules of expiry. Two small builders complete a lot or a balance, so a
 * test states just the fields it depends on.
 */
import { expect, test } from 'vitest'

import type { CreditBalance, CreditLot } from '../../foundation/api/index.ts'
import { expiryClassOf, isUrgentExpiry, nextExpiringBatch } from './credit-expiry.ts'
import { balanceMeterOf, creditMeterOf, spendWarningLevelOf } from './credit-meter.ts'

const lot = (fields: Partial<CreditLot>): CreditLot => ({
  source: 'GIFT',
  credits: 10,
  expiresAt: '',
  ...fields,
})
const balanceOf = (fields: Partial<CreditBalance>): CreditBalance => ({
  balance: 100,
  held: 0,
  lots: [],
  nextRefill: null,
  ...fields,
})

// 20 of 100 sits exactly on the 0.2 threshold and is still healthy. 120 exceeds its total, so that
// total is dropped and granted becomes null. NaN counts as nothing left.
test.each([
  [15, 100, 'low', 100],
  [20, 100, 'healthy', 100],
  [0, 100, 'empty', 100],
  [120, 100, 'healthy', null],
  [Number.NaN, null, 'empty', null],
])('%d of %d is %s', (remaining, whole, level, granted) => {
  expect(creditMeterOf(remaining, whole)).toMatchObject({ level, granted })
})

test('without a total of its own, a balance is measured against its batches', () => {
  const lots = [lot({ granted: 100, credits: 40 }), lot({ credits: 30 })]
  // The first lot adds max(100, 40) = 100 and the second, which states no grant, its 30 credits.
  expect(balanceMeterOf(balanceOf({ balance: 70, lots })).granted).toBe(130)
  expect(balanceMeterOf(balanceOf({ lots: lots.slice(1) })).granted).toBeNull()
})

test('a spend is warned of only when it leaves less than a fifth', () => {
  // A cost of 80 leaves 20 / 100 = 0.2, which is not below the threshold; 85 leaves 0.15.
  const levels = [0, 30, 80, 85, 100].map((cost) =>
    spendWarningLevelOf(cost, balanceOf({ granted: 100 })),
  )
  expect(levels).toEqual([null, null, null, 'low', 'empty'])
})

test.each([
  ['2026-03-10T11:00', 'expired', false],
  ['2026-03-10T23:00', 'today', true],
  ['2026-03-11T00:30', 'soon', true],
  ['2026-03-17T01:00', 'soon', false],
  ['2026-04-09T01:00', 'later', false],
  ['some day', 'later', false],
])('expiry counts calendar days: %s is %s', (date, kind, isUrgent) => {
  const expiry = expiryClassOf(date, 'en', new Date('2026-03-10T12:00'))
  expect([expiry.kind, isUrgentExpiry(expiry)]).toEqual([kind, isUrgent])
})

test('the next batch to expire is neither spent nor past, and an unreadable date comes last', () => {
  const next = lot({ expiresAt: '2026-05-01' })
  const others = [
    lot({}),
    lot({ expiresAt: '2026-01-01' }),
    lot({ expiresAt: '2026-04-01', credits: 0 }),
  ]
  expect(nextExpiringBatch([...others, next], Date.parse('2026-03-01'))).toBe(next)
})
