/*
 * A button that moves the shown month one back or forward; it keeps no state and hands the new
 * month to onMonthChange.
 */
import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'
import { monthAfter } from './month-grid.ts'
import type { MonthViewProps } from './month-view.ts'

/**
 * The year follows by itself: from January 2027, a step of -1 gives 1 December 2026.
 */
export function MonthArrow({
  step,
  month,
  onMonthChange,
}: { step: -1 | 1 } & Pick<MonthViewProps, 'month' | 'onMonthChange'>) {
  const { t } = useTranslation('calendar')
  return (
    <IconButton
      variant="ghost"
      intent="neutral"
      size="sm"
      aria-label={t(step < 0 ? 'previousMonth' : 'nextMonth')}
      onClick={() => onMonthChange(monthAfter(month, step))}
    >
      {step < 0 ? <ChevronLeftIcon /> : <ChevronRightIcon />}
    </IconButton>
  )
}
