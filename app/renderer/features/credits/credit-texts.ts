/*
 * Puts credit amounts, dates, warnings and expiries into words for the current locale. The hooks
 * read the translation and the locale while rendering and hand back plain functions, so a
 * component can word a whole list of lots without calling a hook for each one.
 */
import { useTranslation } from 'react-i18next'

import { useAppLocale } from '../../foundation/locale/index.ts'
import type { ExpiryClass } from './credit-expiry.ts'
import {
  CREDIT_LOW_RATIO,
  type CreditMeter,
  usedRatioOf,
  type WarningLevel,
} from './credit-meter.ts'

/**
 * The keys are typed unknown so that null, undefined or a source not listed here can be looked up
 * as it is; those end as 'source.other'.
 */
const CREDIT_SOURCE_LABELS = new Map<unknown, `source.${'subscription' | 'gift' | 'adjustment'}`>([
  ['SUBSCRIPTION', 'source.subscription'],
  ['GIFT', 'source.gift'],
  ['ADJUSTMENT', 'source.adjustment'],
])

const WARNINGS = {
  now: { empty: 'warning.none_left', low: 'warning.low_left' },
  after_spend: { empty: 'warning.will_be_empty', low: 'warning.will_be_low' },
} as const

export function formatCreditNumber(count: number, locale: string): string {
  return count.toLocaleString(locale, { maximumFractionDigits: 0 })
}

function formatCreditPercent(ratio: number, locale: string): string {
  // Rounds to whole percents: a share of 0.154 reads as 15%.
  return ratio.toLocaleString(locale, { style: 'percent', maximumFractionDigits: 0 })
}

export function formatCreditDate(text: string, locale: string): string {
  const date = new Date(text)
  // Without this check an unreadable date would be printed as "Invalid Date"; callers treat the
  // empty text as no date.
  if (Number.isNaN(date.getTime())) return ''
  // An undefined option is left out, so a date in the current year shows just its month and day.
  const year = date.getFullYear() === new Date().getFullYear() ? undefined : 'numeric'
  return date.toLocaleDateString(locale, { month: 'short', day: 'numeric', year })
}

export function useCreditAmountText(): (count: number) => string {
  const { t } = useTranslation('credits')
  const locale = useAppLocale()
  // The raw count lets the translation choose its plural form, while the formatted one is what can
  // be printed.
  return (count) => t('amount', { count, formatted: formatCreditNumber(count, locale) })
}

export function useMeterValueLabel(): (meter: CreditMeter) => string {
  const { t } = useTranslation('credits')
  const locale = useAppLocale()
  const amountText = useCreditAmountText()
  return (meter) => {
    const used = usedRatioOf(meter)
    // No share can be told without a total, so the label gives the amount left instead.
    if (used === null) return amountText(meter.remaining)
    return t('meter.used', { percent: formatCreditPercent(used, locale) })
  }
}

export function useCreditWarningText(): (
  level: WarningLevel,
  moment: keyof typeof WARNINGS,
) => string {
  const { t } = useTranslation('credits')
  const percent = formatCreditPercent(CREDIT_LOW_RATIO, useAppLocale())
  return (level, moment) => t(WARNINGS[moment][level], { percent })
}

export function useCreditSourceLabel(): (source: string | null | undefined) => string {
  const { t } = useTranslation('credits')
  return (source) => t(CREDIT_SOURCE_LABELS.get(source) ?? 'source.other')
}

export function useBatchExpiryText(): (expiresAt: string, expiry: ExpiryClass) => string {
  const { t } = useTranslation('credits')
  const locale = useAppLocale()
  return (expiresAt, expiry) => {
    const date = formatCreditDate(expiresAt, locale)
    if (expiry.kind === 'soon') return t('lots.expires_soon', { date, relative: expiry.relative })
    if (expiry.kind === 'today') return t('lots.expires_today')
    // An empty date is returned as it is, which avoids a sentence with a gap in it. The kind
    // 'later' ends here too, worded as 'lots.expires_on'.
    return date && t(expiry.kind === 'expired' ? 'lots.expired_on' : 'lots.expires_on', { date })
  }
}
