/*
 * Classes an expiry date by the calendar days left in local time, and orders credit lots by when
 * they expire.
 */
import type { CreditLot } from '../../foundation/api/index.ts'

const EXPIRY_SOON_DAYS = 30
const EXPIRY_URGENT_DAYS = 7
const DAY_MS = 86_400_000

export type ExpiryClass =
  | { kind: 'expired' | 'today' | 'later' }
  | { kind: 'soon'; relative: string; isUrgent: boolean }

export function expiryClassOf(date: string, locale: string, now = new Date()): ExpiryClass {
  const expiry = new Date(date)
  if (Number.isNaN(expiry.getTime())) return { kind: 'later' }
  // Compared to the moment, before days are counted: a lot that ended an hour ago is expired, not
  // `today`.
  if (expiry <= now) return { kind: 'expired' }
  // Rounding absorbs the hour that the clocks gain or lose.
  const days = Math.round((midnightOf(expiry) - midnightOf(now)) / DAY_MS)
  if (days === 0) return { kind: 'today' }
  // 30 days are `later`, 29 are `soon`; below, 6 are urgent and 7 are not.
  if (days >= EXPIRY_SOON_DAYS) return { kind: 'later' }
  const relative = new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(days, 'day')
  return { kind: 'soon', relative, isUrgent: days < EXPIRY_URGENT_DAYS }
}

export function isUrgentExpiry(expiry: ExpiryClass): boolean {
  return expiry.kind === 'today' || (expiry.kind === 'soon' && expiry.isUrgent)
}

export function batchesByExpiry(batches: readonly CreditLot[]): CreditLot[] {
  return batches.toSorted((a, b) => expiryTimeOf(a) - expiryTimeOf(b))
}

export function nextExpiringBatch(
  batches: readonly CreditLot[],
  now = Date.now(),
): CreditLot | null {
  return batchesByExpiry(batches).find((lot) => lot.credits > 0 && expiryTimeOf(lot) > now) ?? null
}

function expiryTimeOf({ expiresAt }: CreditLot): number {
  const time = Date.parse(expiresAt)
  // An unreadable date sorts last. The number is finite because Infinity minus Infinity would give
  // the sort NaN.
  return Number.isNaN(time) ? Number.MAX_SAFE_INTEGER : time
}

function midnightOf(date: Date): number {
  // `setHours` changes its date in place, hence the copy.
  return new Date(date).setHours(0, 0, 0, 0)
}
