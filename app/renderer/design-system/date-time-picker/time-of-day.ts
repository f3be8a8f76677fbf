const twoDigits = (value: number) => String(value).padStart(2, '0')

export const HOUR_OPTIONS = Array.from({ length: 24 }, (_, hour) => twoDigits(hour))
export const MINUTE_OPTIONS = Array.from({ length: 60 }, (_, minute) => twoDigits(minute))
export const DEFAULT_TIME = '12:00'

/** The moment a text names, if it names one. */
export function parseDateValue(value: string | undefined): Date | undefined {
  if (!value) return undefined
  const date = new Date(value)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/** The day's moment at a time such as "09:30", on this computer's clock. */
export function withTimeOfDay(day: Date, time: string): Date {
  const [hours, minutes] = time.split(':').map(Number)
  const moment = new Date(day)
  moment.setHours(hours ?? 0, minutes ?? 0, 0, 0)
  return moment
}

export function timeOfDayOf(date: Date | undefined): string {
  return date ? `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}` : DEFAULT_TIME
}
