/*
 * Shows a compact credits box that opens a bottom sheet with the full summary, the lots and a link
 * to the history. Box and sheet draw from the one balance read by PhoneCredits, so they stay in
 * step. The open flag lives there too: the button sets it, and the sheet or the link inside it
 * clears it.
 */
import { ChevronRightIcon, CoinsIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import {
  BottomSheet,
  Button,
  cn,
  useIsDesktopWidth,
  useIsPhone,
} from '../../design-system/index.ts'
import {
  balanceMeterOf,
  CreditMeterBar,
  CreditMeterValue,
  useCredits,
} from '../../features/credits/index.ts'
import type { CreditBalance } from '../../foundation/api/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { CreditBalanceSummary, CreditBatchBreakdown, CreditsOutlook } from './credit-balance.tsx'
import { CreditsLoadError } from './credits-panel.tsx'

/** The credits at a glance; all of it opens their details. */
export function PhoneCredits({ className }: { className?: string }) {
  const { t } = useTranslation('credits')
  const { balance, isCreditsOn, isUnavailable } = useCredits()
  // Stands before the early returns below, since React needs the same hooks on every render.
  const [isOpen, setOpen] = useState(false)
  if (isUnavailable) return <CreditsLoadError className={className} />
  if (!balance || !isCreditsOn) return null
  const meter = balanceMeterOf(balance)
  // The button's after layer is stretched over this relative box, so a press anywhere on it opens
  // the sheet. The box has to stay positioned, or the layer would spread to some outer element.
  return (
    <div className={cn('relative flex flex-col gap-2', className)}>
      <button
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(true)}
        className="focus-ring flex items-center gap-2.5 rounded-medium text-left text-body-2 after:absolute after:inset-0"
      >
        <CoinsIcon aria-hidden className="size-4 text-on-surface-muted" />
        <span className="flex-1">{t('details.title')}</span>
        <CreditMeterValue meter={meter} className="text-caption text-on-surface-muted" />
        <ChevronRightIcon aria-hidden className="size-4 text-on-surface-muted" />
      </button>
      <div className="pointer-events-none flex flex-col gap-2">
        <CreditMeterBar meter={meter} />
        <CreditsOutlook balance={balance} />
      </div>
      <BottomSheet open={isOpen} onOpenChange={setOpen} title={t('details.title')}>
        <CreditsDetails balance={balance} onLeave={() => setOpen(false)} />
      </BottomSheet>
    </div>
  )
}

function CreditsDetails({ balance, onLeave }: { balance: CreditBalance; onLeave: () => void }) {
  const { t } = useTranslation('credits')
  const { settings, settingsAdvanced } = useAppPaths()
  // Both hooks run on every render; called inside the choice below, one of them would at times be
  // skipped.
  const [isWide, isPhone] = [useIsDesktopWidth(), useIsPhone()]
  // A wide window stays on its path and only gets the query that SettingsDialogProvider turns into
  // an open dialog. Narrower ones go to a page: settingsAdvanced on a phone, settings in between.
  const history = isWide ? '?settings=account' : isPhone ? settingsAdvanced : settings
  return (
    <div className="flex flex-col gap-5 overflow-y-auto p-5">
      <p aria-hidden className="text-headline-2 font-semibold">
        {t('details.title')}
      </p>
      <CreditBalanceSummary balance={balance} />
      <CreditBatchBreakdown batches={balance.lots} />
      <Button asChild variant="link" size="sm" className="self-start">
        <Link to={history} onClick={onLeave}>
          {t('details.history_link')}
        </Link>
      </Button>
    </div>
  )
}
