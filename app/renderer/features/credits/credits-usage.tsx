/*
 * Shows the state of the credit balance: a title with its value, the renewal date if there is one,
 * and a bar. The value and the bar are drawn from the same meter, so they cannot disagree.
 */
import { useTranslation } from 'react-i18next'

import { cn, Skeleton } from '../../design-system/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { CreditMeterBar, CreditMeterValue } from './credit-meter-bar.tsx'
import { balanceMeterOf } from './credit-meter.ts'
import { formatCreditDate } from './credit-texts.ts'
import { useCredits } from './use-credits.ts'

export type CreditsUsageProps = { shouldHideWhileHealthy?: boolean; className?: string }

export function CreditsUsage({ shouldHideWhileHealthy = false, className }: CreditsUsageProps) {
  const { t } = useTranslation('credits')
  const locale = useAppLocale()
  const { balance, isCreditsOn, isLoading } = useCredits()
  // A block that hides while healthy gets no placeholder, since it may turn out to have nothing to
  // show. It falls through to the next line, where the missing balance ends it.
  if (isLoading && !shouldHideWhileHealthy) return <Skeleton className={cn('h-13', className)} />
  if (!balance || !isCreditsOn) return null
  const meter = balanceMeterOf(balance)
  if (shouldHideWhileHealthy && meter.level === 'healthy') return null
  // No refill gives null and an unreadable date gives an empty text; both leave the renewal line
  // out.
  const refillDate = balance.nextRefill && formatCreditDate(balance.nextRefill.at, locale)
  return (
    <div className={cn('flex flex-col gap-2', className)}>
      <div>
        <p className="flex items-baseline justify-between gap-3 text-body-2">
          <span className="truncate font-medium">{t('usage.title')}</span>
          <CreditMeterValue meter={meter} className="text-caption text-on-surface-muted" />
        </p>
        {refillDate && (
          <p className="text-caption text-on-surface-muted">
            {t('usage.renews_on', { date: refillDate })}
          </p>
        )}
      </div>
      <CreditMeterBar meter={meter} />
    </div>
  )
}
