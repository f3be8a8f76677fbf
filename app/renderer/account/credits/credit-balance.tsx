/*
 * Draws a credit balance in several sizes: a full summary, an outlook of at most two lines, and a
 * list of the lots that still hold credits. The views are handed their data as props and load
 * nothing themselves. Meters, dates and warning levels are worked out by the credits feature,
 * while the code here decides what is shown and what is left out. The expiry and refill notes
 * return nothing when there is no date to tell, so callers place them without checking first.
 */
import { ClockIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import {
  balanceMeterOf,
  batchesByExpiry,
  batchMeterOf,
  CreditMeterBar,
  CreditMeterValue,
  CreditWarningLine,
  expiryClassOf,
  formatCreditDate,
  formatCreditNumber,
  isUrgentExpiry,
  nextExpiringBatch,
  useBatchExpiryText,
  useCreditAmountText,
  useCreditSourceLabel,
  useCreditWarningText,
  useMeterValueLabel,
  warningLevelOf,
} from '../../features/credits/index.ts'
import type { CreditBalance, CreditLot } from '../../foundation/api/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'

type OfBalance = { balance: CreditBalance }

export function CreditBalanceSummary({ balance }: OfBalance) {
  const { t } = useTranslation('credits')
  const amountText = useCreditAmountText()
  const warningText = useCreditWarningText()
  // One meter feeds the figure, the bar and the warning level, so the three cannot disagree.
  const meter = balanceMeterOf(balance)
  const level = warningLevelOf(meter)
  return (
    <div className="flex flex-col gap-2">
      <div className="flex items-baseline justify-between gap-3">
        <CreditMeterValue meter={meter} className="text-headline-2 font-semibold" />
        <CreditExpiryNote balance={balance} />
      </div>
      <CreditMeterBar meter={meter} />
      {level && <CreditWarningLine text={warningText(level, 'now')} />}
      {balance.held > 0 && <Note>{t('balance.held', { credits: amountText(balance.held) })}</Note>}
      <RefillNote balance={balance} />
    </div>
  )
}

/**
 * Carries no figure or bar, because PhoneCredits draws those above it.
 */
export function CreditsOutlook({ balance }: OfBalance) {
  return (
    <div className="flex flex-col gap-0.5">
      <CreditExpiryNote balance={balance} />
      <RefillNote balance={balance} />
    </div>
  )
}

export function CreditBatchBreakdown({
  batches,
  isTitled = true,
}: {
  batches: readonly CreditLot[]
  /**
   * Turned off by CreditsPanel, whose accordion trigger already shows the same heading.
   */
  isTitled?: boolean
}) {
  const { t } = useTranslation('credits')
  // Used-up lots are dropped before the empty check, so lots of 0, 120 and 0 credits give one row,
  // and lots that are all at 0 give no heading either. A lot without an id is keyed by its place
  // in this filtered list.
  const held = batchesByExpiry(batches).filter(({ credits }) => credits > 0)
  if (held.length === 0) return null
  return (
    <div className="flex flex-col gap-3">
      {isTitled && <h3 className="text-body-2 font-semibold">{t('details.breakdown')}</h3>}
      <ul className="flex flex-col gap-4">
        {held.map((batch, place) => (
          <CreditBatchRow key={batch.id ?? place} batch={batch} />
        ))}
      </ul>
    </div>
  )
}

function CreditBatchRow({ batch }: { batch: CreditLot }) {
  const label = useCreditSourceLabel()(batch.source)
  const valueLabel = useMeterValueLabel()
  const expiryText = useBatchExpiryText()
  const meter = batchMeterOf(batch)
  // Worked out once for the row, so the bar, the colour of the note and its wording rest on the
  // same expiry.
  const expiry = expiryClassOf(batch.expiresAt, useAppLocale())
  const isUrgent = isUrgentExpiry(expiry)
  return (
    <li className="flex flex-col gap-1.5">
      <p className="flex justify-between gap-3 text-body-2">
        <span className="font-medium text-on-surface">{label}</span>
        <span className="text-on-surface-muted tabular-nums">{valueLabel(meter)}</span>
      </p>
      <CreditMeterBar meter={meter} label={label} isExpiringSoon={isUrgent} />
      <Note isUrgent={isUrgent}>{expiryText(batch.expiresAt, expiry)}</Note>
    </li>
  )
}

function CreditExpiryNote({ balance }: OfBalance) {
  const { t } = useTranslation('credits')
  const locale = useAppLocale()
  const batch = nextExpiringBatch(balance.lots)
  const date = batch && formatCreditDate(batch.expiresAt, locale)
  // Covers both the case of no expiring lot and a lot without a date to format; past this point
  // batch is set.
  if (!date) return null
  const expiry = expiryClassOf(batch.expiresAt, locale)
  // count is the bare number from which i18next picks the plural form, while formatted is the text
  // for display. Both describe this one lot, not the whole balance.
  const text = t(expiry.kind === 'today' ? 'balance.expiring_today' : 'balance.expiring', {
    count: batch.credits,
    formatted: formatCreditNumber(batch.credits, locale),
    date,
  })
  return (
    <Note isUrgent={isUrgentExpiry(expiry)}>
      <span title={text} className="truncate">
        {text}
      </span>
    </Note>
  )
}

function RefillNote({ balance: { nextRefill } }: OfBalance) {
  const { t } = useTranslation('credits')
  const locale = useAppLocale()
  // Without a next refill the date stays empty and no note is drawn.
  const date = nextRefill && formatCreditDate(nextRefill.at, locale)
  return date && <Note>{t('balance.refills_on', { date })}</Note>
}

function Note({ isUrgent = false, children }: { isUrgent?: boolean; children: ReactNode }) {
  return (
    <p
      className={cn(
        'flex min-w-0 items-center gap-1.5 text-caption tabular-nums',
        isUrgent ? 'text-alert' : 'text-on-surface-muted',
      )}
    >
      {isUrgent && <ClockIcon aria-hidden className="size-3.5 shrink-0" />}
      {children}
    </p>
  )
}
