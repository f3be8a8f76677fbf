/*
 * Shows the credit summary with an accordion below it for the lots and the history. The balance
 * comes from useCredits and is passed down, while the history list loads its own data. The load
 * error is a component of its own because PhoneCredits shows it too.
 */
import { CircleAlertIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Accordion,
  AccordionContent,
  AccordionItem,
  AccordionTrigger,
  Button,
  cn,
  SettingsGroup,
} from '../../design-system/index.ts'
import { useCredits } from '../../features/credits/index.ts'
import { CreditBalanceSummary, CreditBatchBreakdown } from './credit-balance.tsx'
import { CreditHistoryList } from './credit-history.tsx'

export function CreditsPanel({ onLeave }: { onLeave?: () => void }) {
  const { t } = useTranslation('credits')
  const { balance, isCreditsOn, isUnavailable } = useCredits()
  // Stands before the balance check, which would hide a failed load that left no balance.
  if (isUnavailable) return <CreditsLoadError />
  if (!balance || !isCreditsOn) return null
  // Skips empty lots just as the breakdown does: 300, 0 and 50 count as two and earn the section,
  // while 300 and 0 count as one and do not.
  const hasSeveralBatches = balance.lots.filter(({ credits }) => credits > 0).length > 1
  return (
    <div className="flex flex-col gap-2">
      <SettingsGroup className="p-3.5">
        <CreditBalanceSummary balance={balance} />
      </SettingsGroup>
      <Accordion multiple size="sm" tone="quiet">
        {hasSeveralBatches && (
          <AccordionItem value="breakdown">
            <AccordionTrigger>{t('details.breakdown')}</AccordionTrigger>
            <AccordionContent>
              <CreditBatchBreakdown batches={balance.lots} isTitled={false} />
            </AccordionContent>
          </AccordionItem>
        )}
        <AccordionItem value="history">
          <AccordionTrigger>{t('history.title')}</AccordionTrigger>
          <AccordionContent>
            <CreditHistoryList onLeave={onLeave} />
          </AccordionContent>
        </AccordionItem>
      </Accordion>
    </div>
  )
}

export function CreditsLoadError({ className }: { className?: string }) {
  const { t } = useTranslation('credits')
  // Asks useCredits itself, so callers pass only a class; isFetching keeps the button in its
  // loading state during a retry.
  const { refetch, isFetching } = useCredits()
  return (
    <div role="status" className={cn('flex items-center gap-2 text-body-2', className)}>
      <CircleAlertIcon aria-hidden className="size-4 shrink-0 text-error" />
      {t('load_error.message')}
      <Button variant="link" size="sm" isLoading={isFetching} onClick={() => void refetch()}>
        {t('load_error.retry')}
      </Button>
    </div>
  )
}
