/*
 * Shows a credit meter as a bar and as text, both worded by the same label function. Either turns
 * to the alert colour when the level is not healthy, the bar also when credits expire soon.
 */
import { useTranslation } from 'react-i18next'

import { cn, Meter } from '../../design-system/index.ts'
import { type CreditMeter, usedRatioOf } from './credit-meter.ts'
import { useMeterValueLabel } from './credit-texts.ts'

/**
 * Gives the bar whole steps: a used ratio of 0.4567 becomes 457 of 1000.
 */
const SCALE = 1000

export type CreditMeterBarProps = { meter: CreditMeter; label?: string; isExpiringSoon?: boolean }

/** Fills as credits are used. */
export function CreditMeterBar({ meter, label, isExpiringSoon = false }: CreditMeterBarProps) {
  const { t } = useTranslation('credits')
  const valueLabel = useMeterValueLabel()
  const used = usedRatioOf(meter)
  // Without a ratio there is no bar; the hooks have to run before this return.
  if (used === null) return null
  return (
    <Meter
      value={Math.round(used * SCALE)}
      max={SCALE}
      aria-label={label ?? t('meter.label')}
      aria-valuetext={valueLabel(meter)}
      indicatorClassName={cn((isExpiringSoon || meter.level !== 'healthy') && 'bg-alert')}
    />
  )
}

export function CreditMeterValue({ meter, className }: { meter: CreditMeter; className?: string }) {
  const valueLabel = useMeterValueLabel()
  return (
    <span
      className={cn('shrink-0 tabular-nums', className, meter.level !== 'healthy' && 'text-alert')}
    >
      {valueLabel(meter)}
    </span>
  )
}
