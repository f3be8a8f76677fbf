/*
 * Turns credit counts into a meter: what is left, the total it is measured against, the share left
 * and a level. Whole balances and single batches both pass through creditMeterOf, so they share
 * one threshold and one treatment of unusable totals. A spend is judged by what would remain of
 * the balance, against the total that the balance's own meter settles on.
 */
import type { CreditBalance, CreditLot } from '../../foundation/api/index.ts'

export const CREDIT_LOW_RATIO = 0.2

export type CreditMeter = {
  remaining: number
  /** What the share is measured against; null when there is nothing to measure against. */
  granted: number | null
  /** The share that is left. */
  filledRatio: number
  level: 'empty' | 'low' | 'healthy'
}

export type WarningLevel = 'empty' | 'low'

export function creditMeterOf(remaining: number, granted: number | null | undefined): CreditMeter {
  const left = Number.isFinite(remaining) ? remaining : 0
  // A total below what is left, such as 100 for 120, would give a share above 1, so it is dropped.
  const whole = isPositive(granted) && granted >= left ? granted : null
  // Without a total the share is 1 or 0, so such a meter is healthy or empty but never low.
  const filledRatio = whole === null ? Number(left > 0) : Math.max(left / whole, 0)
  const level = left <= 0 ? 'empty' : filledRatio < CREDIT_LOW_RATIO ? 'low' : 'healthy'
  return { remaining: left, granted: whole, filledRatio, level }
}

function batchesGrantedOf(batches: readonly CreditLot[]): number | null {
  if (!batches.some(({ granted }) => typeof granted === 'number')) return null
  // The larger number counts, so a lot never adds less than it still holds.
  const total = batches.reduce(
    (sum, { granted, credits }) => sum + Math.max(granted ?? 0, credits),
    0,
  )
  return isPositive(total) ? total : null
}

export function usedRatioOf({ granted, filledRatio }: CreditMeter): number | null {
  return granted === null ? null : 1 - filledRatio
}

export function balanceMeterOf({ balance, granted, lots }: CreditBalance): CreditMeter {
  return creditMeterOf(balance, isPositive(granted) ? granted : batchesGrantedOf(lots))
}

export function batchMeterOf({ credits, granted }: CreditLot): CreditMeter {
  return creditMeterOf(credits, granted)
}

export function warningLevelOf({ level }: CreditMeter): WarningLevel | null {
  return level === 'healthy' ? null : level
}

export function spendWarningLevelOf(
  cost: number,
  balance: CreditBalance | null,
): WarningLevel | null {
  if (!balance || cost <= 0) return null
  const left = balance.balance - cost
  // Comes before the total is looked up, so using everything up is reported even when no total is
  // known.
  if (left <= 0) return 'empty'
  const { granted } = balanceMeterOf(balance)
  return granted !== null && left / granted < CREDIT_LOW_RATIO ? 'low' : null
}

function isPositive(value: number | null | undefined): value is number {
  return Number.isFinite(value) && value! > 0
}
