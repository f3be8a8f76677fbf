/*
 * Dresses react-day-picker's `DayPicker` in the design system's classes and icons and passes the
 * remaining props straight through. It keeps no state: selection, month and locale are the
 * caller's or the library's own.
 */
import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react'
import type { ComponentProps } from 'react'
import { DayPicker } from 'react-day-picker'

import { cn } from '../variants.ts'

const STEP_BUTTON =
  'focus-ring absolute top-0 z-10 grid size-8 place-items-center rounded-large text-on-surface-muted transition-colors hover:bg-panel-hovered hover:text-on-surface aria-disabled:pointer-events-none aria-disabled:opacity-30 [&_svg]:size-4'

/**
 * With `contents` the nav has no box, so the two absolute step buttons are placed against
 * `months`, which is `relative`. The caption's `px-9` leaves 36px on each side for their 32px.
 */
const PARTS = {
  months: 'relative flex flex-col gap-4 sm:flex-row',
  month: 'flex flex-col gap-2',
  nav: 'contents',
  button_previous: `${STEP_BUTTON} left-0`,
  button_next: `${STEP_BUTTON} right-0`,
  month_caption: 'flex h-8 items-center justify-center px-9',
  caption_label: 'text-body-2 font-semibold capitalize',
  month_grid: 'border-separate border-spacing-y-0.5',
  weekday: 'size-9 text-caption font-medium text-on-surface-muted',
  day: 'size-9 p-0 text-center text-body-2 tabular-nums',
  day_button:
    'size-9 rounded-full outline-none transition-colors hover:bg-panel-hovered focus-visible:ring-2 focus-visible:ring-main',
  selected:
    '[&>button]:bg-main [&>button]:font-semibold [&>button]:text-on-main [&>button]:hover:bg-main',
  today: 'font-semibold not-aria-selected:text-main',
  outside: 'text-on-surface-muted opacity-60',
  disabled: 'pointer-events-none opacity-30',
  hidden: 'invisible',
}

/**
 * An orientation other than `left`, or none, gets the right chevron.
 */
function StepIcon({ orientation }: { orientation?: string }) {
  return orientation === 'left' ? <ChevronLeftIcon /> : <ChevronRightIcon />
}

export type CalendarProps = ComponentProps<typeof DayPicker>

export function Calendar({
  showOutsideDays = true,
  className,
  classNames,
  ...rest
}: CalendarProps) {
  // A class given for a part replaces that part's default and leaves the others. `rest` comes
  // last, so a caller's `components` would replace the chevron too.
  return (
    <DayPicker
      showOutsideDays={showOutsideDays}
      className={cn('w-fit p-4', className)}
      classNames={{ ...PARTS, ...classNames }}
      components={{ Chevron: StepIcon }}
      {...rest}
    />
  )
}
