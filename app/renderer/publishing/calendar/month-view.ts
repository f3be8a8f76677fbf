/*
 * Holds what the two month views share: their props, names in the app's language and the years on
 * offer.
 */
import { useMemo } from 'react'

import { useAppLocale } from '../../foundation/locale/index.ts'
import type { LoadedPublication } from '../publications/index.ts'

const YEARS_OFFERED = 10

export type MonthViewProps = {
  /**
   * The first day of the shown month, which onMonthChange expects as well.
   */
  month: Date
  today: Date
  /** By `dayKeyOf`. */
  publicationsByDay: ReadonlyMap<string, readonly LoadedPublication[]>
  onMonthChange: (month: Date) => void
  onDayClick: (day: Date) => void
}

/** Names of months and days in the person's language. */
export function useCalendarNames() {
  const locale = useAppLocale()
  return useMemo(() => {
    const nameOf = (form: Intl.DateTimeFormatOptions) => {
      const { format } = new Intl.DateTimeFormat(locale, form)
      // Some languages write months and weekdays in lower case; here they stand alone, so the
      // first letter is raised.
      return (date: Date) => format(date).replace(/^./, (first) => first.toLocaleUpperCase(locale))
    }
    return {
      month: nameOf({ month: 'long' }),
      shortMonth: nameOf({ month: 'short' }),
      weekday: nameOf({ weekday: 'short' }),
      date: nameOf({ day: 'numeric', month: 'short', year: 'numeric' }),
    }
  }, [locale])
}

export function offeredYearsOf(today: Date, month: Date): number[] {
  const years = Array.from(
    { length: 2 * YEARS_OFFERED + 1 },
    (_, step) => today.getFullYear() - YEARS_OFFERED + step,
  )
  // A shown year outside the range is added, or the choice would lack its current value: with
  // today in 2026, 2040 joins 2016 to 2036.
  return [...new Set([...years, month.getFullYear()])].toSorted((a, b) => a - b)
}
