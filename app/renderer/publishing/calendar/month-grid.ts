/**
 * Date arithmetic for the calendar: it builds the grid of cells and reads the month and the day
 * from the address. Months travel as their first day in local time, and Date itself carries fields
 * that are out of range into the next or previous month.
 */
export type MonthGridCell = { date: Date; isCurrentMonth: boolean }

/** By calendar fields, never by hours: a day does not always have twenty-four. */
export function monthAfter(month: Date, step = 1): Date {
  return new Date(month.getFullYear(), month.getMonth() + step, 1)
}

export function isSameMonth(a: Date, b: Date): boolean {
  return a.getFullYear() === b.getFullYear() && a.getMonth() === b.getMonth()
}

/** Whole weeks, as few as hold the month. */
export function buildMonthGrid(
  month: Date,
  weekStart: 'monday' | 'sunday' = 'monday',
): MonthGridCell[] {
  const dayOf = (day: number) => new Date(month.getFullYear(), month.getMonth(), day)
  // For 1 August 2026, a Saturday, getDay is 6: (6 + 6) % 7 gives five leading days from Monday,
  // and 36 / 7 rounds up to six weeks.
  const leading = (dayOf(1).getDay() + (weekStart === 'monday' ? 6 : 0)) % 7
  const days = lastDayOf(month).getDate()
  return Array.from({ length: Math.ceil((leading + days) / 7) * 7 }, (_, place) => {
    const date = dayOf(place - leading + 1)
    return { date, isCurrentMonth: isSameMonth(date, month) }
  })
}

export function lastDayOf(month: Date): Date {
  // Day 0 is the day before the first, here of the following month.
  return new Date(month.getFullYear(), month.getMonth() + 1, 0)
}

/** The month that the address names; today's for anything unreadable. */
export function shownMonthOf(from: string | null, today: Date): Date {
  const [, year, month] = /^(\d{4})-(\d{2})$/.exec(from ?? '') ?? []
  const date = year ? new Date(Number(year), Number(month) - 1, 1) : new Date(from ?? '')
  return monthAfter(Number.isNaN(date.getTime()) ? today : date, 0)
}

export function selectedDayOf(day: string | null, month: Date, today: Date): Date | undefined {
  // Without a day in the address, today is selected in its own month; an unreadable day selects
  // nothing.
  if (day === null) return isSameMonth(today, month) ? today : undefined
  const fields = /^(\d{4})-(\d{2})-(\d{2})$/.exec(day)?.map(Number)
  return fields && new Date(fields[1]!, fields[2]! - 1, fields[3])
}
