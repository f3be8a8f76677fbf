/*
 * The month on a phone: a grid of day buttons in which a dot marks days with posts, and two sheets
 * and two arrows to change the month. The view keeps no place of its own; presses go up through
 * onDayClick and onMonthChange, and the new month and selected day come back as props. The posts
 * themselves are not listed here, just looked up by day key for the dot.
 */
import { useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { BottomSheet, Button, cn } from '../../design-system/index.ts'
import { dayKeyOf } from '../publications/index.ts'
import { DayNumber } from './day-cell.tsx'
import { MonthArrow } from './month-arrow.tsx'
import { buildMonthGrid, isSameMonth } from './month-grid.ts'
import { type MonthViewProps, offeredYearsOf, useCalendarNames } from './month-view.ts'

export function PhoneMonthView({
  selectedDay,
  ...view
}: MonthViewProps & { selectedDay: Date | undefined }) {
  const { t } = useTranslation('calendar')
  const { month, today, publicationsByDay, onMonthChange, onDayClick } = view
  const names = useCalendarNames()
  // Weeks start on Sunday here. The first seven cells also supply the weekday names, so the header
  // follows the grid.
  const cells = buildMonthGrid(month, 'sunday')
  // The month sheet keeps the shown year and the year sheet keeps the shown month. From March
  // 2026, choosing 2028 leads to March 2028.
  const months = Array.from({ length: 12 }, (_, index) => new Date(month.getFullYear(), index, 1))
  const years = offeredYearsOf(today, month).map((year) => new Date(year, month.getMonth(), 1))
  return (
    <section className="rounded-panel border border-outline bg-surface p-2">
      <header className="flex items-center">
        <MonthSheet
          {...view}
          title={t('months')}
          choices={months}
          labelOf={names.month}
          className="grid-cols-2"
        />
        <MonthSheet
          {...view}
          title={t('year')}
          choices={years}
          labelOf={(date) => String(date.getFullYear())}
          className="grid-cols-3"
        />
        <span className="flex-1" />
        <MonthArrow step={-1} {...{ month, onMonthChange }} />
        <MonthArrow step={1} {...{ month, onMonthChange }} />
      </header>
      <div className="grid grid-cols-7 justify-items-center gap-y-1.25">
        {cells.slice(0, 7).map(({ date }) => (
          <span key={date.getDay()} aria-hidden className="py-1 text-caption text-on-surface-muted">
            {names.weekday(date).slice(0, 2)}
          </span>
        ))}
        {cells.map((cell) => {
          // The days are compared by key and not as dates, because today carries a time of day and
          // the cells are at midnight. The same key finds the day's posts in the map.
          const day = dayKeyOf(cell.date)
          const isSelected = selectedDay !== undefined && day === dayKeyOf(selectedDay)
          return (
            <button
              key={day}
              type="button"
              aria-label={names.date(cell.date)}
              aria-pressed={isSelected}
              onClick={() => onDayClick(cell.date)}
              className="focus-ring flex flex-col items-center gap-1.25 rounded-large"
            >
              <DayNumber
                {...cell}
                isToday={day === dayKeyOf(today)}
                className={cn(
                  'size-8 text-body-2',
                  isSelected && 'outline-2 outline-offset-1 outline-main',
                )}
              />
              <span
                className={cn('size-1 rounded-full', publicationsByDay.has(day) && 'bg-main')}
              />
            </button>
          )
        })}
      </div>
    </section>
  )
}

/**
 * The choices are first days of months, also for years, so one sheet serves both and labelOf alone
 * decides what the buttons say.
 */
type MonthSheetProps = MonthViewProps & {
  title: string
  choices: Date[]
  labelOf: (month: Date) => string
  className: string
}

/**
 * The button that opens the sheet shows the current month through the same labelOf as the choices.
 * Whether the sheet is open is its own state, so the two sheets do not affect each other.
 */
function MonthSheet({ month, onMonthChange, title, choices, labelOf, className }: MonthSheetProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button
        variant="ghost"
        intent="basic"
        size="sm"
        aria-haspopup="dialog"
        onClick={() => setOpen(true)}
      >
        {labelOf(month)}
      </Button>
      <BottomSheet open={isOpen} onOpenChange={setOpen} title={title}>
        <p aria-hidden className="px-5 pt-2 text-body-1 font-semibold">
          {title}
        </p>
        <div className={cn('relative grid max-h-[50dvh] gap-2 overflow-y-auto p-5', className)}>
          {choices.map((choice) => (
            <Button
              key={dayKeyOf(choice)}
              ref={isSameMonth(choice, month) ? centre : undefined}
              variant="tinted"
              intent="basic"
              aria-pressed={isSameMonth(choice, month)}
              onClick={() => {
                // The sheet gives its place in the history back before the month takes one.
                flushSync(() => setOpen(false))
                // Has to follow the flushed close: this call adds a history entry, and the sheet
                // must have released its own by then.
                onMonthChange(choice)
              }}
            >
              {labelOf(choice)}
            </Button>
          ))}
        </div>
      </BottomSheet>
    </>
  )
}

/**
 * A ref callback for the button of the current choice, which brings it into view when the sheet's
 * content mounts. Being declared outside the component, it stays the same function between
 * renders, so React does not run it again and undo the person's scrolling. On unmounting it gets
 * null and does nothing.
 */
function centre(button: HTMLElement | null): void {
  const list = button?.parentElement
  // offsetTop counts from the list because the list is positioned relative. For a button at 400 in
  // a list 300 high this scrolls to 250, which puts the button's top edge in the middle; the
  // browser limits values beyond either end.
  if (list) list.scrollTop = button.offsetTop - list.clientHeight / 2
}
