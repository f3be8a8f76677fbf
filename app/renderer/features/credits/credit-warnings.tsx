/*
 * Shows credit warnings as a status line with an icon. The cost warning takes the shared balance,
 * works out the level that the spend would lead to and words it as something still to come.
 */
import { TriangleAlertIcon } from 'lucide-react'

import { cn } from '../../design-system/index.ts'
import { spendWarningLevelOf } from './credit-meter.ts'
import { useCreditWarningText } from './credit-texts.ts'
import { useCredits } from './use-credits.ts'

export function CreditWarningLine({ text, className }: { text: string; className?: string }) {
  return (
    <p role="status" className={cn('flex items-center gap-1.5 text-caption text-alert', className)}>
      <TriangleAlertIcon aria-hidden className="size-3.5 shrink-0" />
      {text}
    </p>
  )
}

/** Warns before a spend that leaves little or nothing. */
export function CreditCostWarning({ cost, className }: { cost: number; className?: string }) {
  const { balance, isCreditsOn } = useCredits()
  const warningText = useCreditWarningText()
  // False while credits are off and null when enough would remain or no balance is known; either
  // way nothing is rendered.
  const level = isCreditsOn && spendWarningLevelOf(cost, balance)
  if (!level) return null
  return <CreditWarningLine text={warningText(level, 'after_spend')} className={className} />
}
