/*
 * The month on a wide screen: a header to change the month above a grid of day cells with their
 * posts. It keeps no state; the month, today and the posts by day come from the page, and presses
 * on days, posts and the header's controls go back through the callbacks. The grid fills the
 * height it is given, and scrolls once its weeks reach their least height.
 */
import { getISOWeek } from 'date-fns/getISOWeek'
import { useTranslation } from 'react-i18next'

import { Badge, Select } from '../../design-system/index.ts'
import { dayKeyOf, type LoadedPublication } from '../publications/index.ts'
import { DayCell } from './day-cell.tsx'
import { MonthArrow } from './month-arrow.tsx'
import { buildMonthGrid, isSameMonth, lastDayOf } from './month-grid.ts'
import { type MonthViewProps, offeredYearsOf, useCalendarNames } from './month-view.ts'

export function WideMonthView({
  onOpen,
  ...view
}: MonthViewProps & { onOpen: (publication: LoadedPublication) => void }) {
  const names = useCalendarNames()
  // Weeks start on Monday by default, which also matches the ISO week number in the header. Four
  // to six weeks come back, depending on the month.
  const cells = buildMonthGrid(view.month)
  // The min-h-0 here and on the inner boxes lets them become smaller than their content. Without
  // it the grid would push the section taller instead of scrolling within it.
  return (
    <section className="flex min-h-0 flex-1 flex-col overflow-hidden rounded-panel border border-outline bg-surface">
      <MonthHeader {...view} />
      <div className="flex min-h-0 flex-1 flex-col overflow-y-auto">
        <div
          aria-hidden
          className="grid grid-cols-7 border-t border-outline py-1.5 text-center text-caption font-medium text-on-surface-muted uppercase"
        >
          {cells.slice(0, 7).map(({ date }) => (
            <span key={date.getDay()}>{names.weekday(date)}</span>
          ))}
        </div>
        {/* A week has room for its number and three posts, and grows with the window. */}
        <div className="grid min-h-0 flex-1 auto-rows-[minmax(4.875rem,1fr)] grid-cols-7">
          {cells.map((cell) => {
            // Cells carry the first moment of a day while today has a time, so the key decides
            // whether they are the same day. It also finds the posts; a day without an entry gets
            // an empty list.
            const day = dayKeyOf(cell.date)
            return (
              <DayCell
                key={day}
                {...cell}
                isToday={day === dayKeyOf(view.today)}
                publications={view.publicationsByDay.get(day) ?? []}
                onDayClick={view.onDayClick}
                onOpen={onOpen}
              />
            )
          })}
        </div>
      </div>
    </section>
  )
}

/**
 * The tile on the left shows today, whichever month is open. The badge gives the week of today in
 * today's month and otherwise the week of the month's first day. The heading is a live region, so
 * a change of month is announced, while the repeated name between the arrows is hidden from screen
 * readers. Choosing a year keeps the month: from March 2026, 2028 gives 1 March 2028.
 */
function MonthHeader({ month, today, onMonthChange }: MonthViewProps) {
  const { t } = useTranslation('calendar')
  const names = useCalendarNames()
  return (
    <header className="flex items-center gap-3 px-4 py-3">
      <div
        aria-hidden
        className="w-12 overflow-hidden rounded-large border border-outline text-center font-semibold"
      >
        <p className="bg-wash/5 text-small text-on-surface-muted uppercase">
          {names.shortMonth(today)}
        </p>
        <p className="text-body-1 text-main-variant tabular-nums">{today.getDate()}</p>
      </div>
      <div className="min-w-0 flex-1">
        <div className="flex items-center gap-2">
          <h2 aria-live="polite" className="text-body-1 font-semibold">
            {names.month(month)} {month.getFullYear()}
          </h2>
          <Badge variant="tinted" intent="neutral" size="sm">
            {t('week')} {getISOWeek(isSameMonth(today, month) ? today : month)}
          </Badge>
        </div>
        <p className="text-caption text-on-surface-muted">
          {names.date(month)} – {names.date(lastDayOf(month))}
        </p>
      </div>
      <div className="flex items-center">
        <MonthArrow step={-1} {...{ month, onMonthChange }} />
        <span aria-hidden className="w-24 text-center text-body-2 font-medium">
          {names.month(month)}
        </span>
        <MonthArrow step={1} {...{ month, onMonthChange }} />
      </div>
      <Select
        aria-label={t('selectYear')}
        className="h-9 w-24"
        items={offeredYearsOf(today, month).map((year) => ({ value: String(year), label: year }))}
        value={String(month.getFullYear())}
        onChange={(year) => onMonthChange(new Date(Number(year), month.getMonth(), 1))}
      />
    </header>
  )
}
