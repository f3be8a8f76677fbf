const HOUR_MS = 3_600_000

/** By arithmetic: setting the minutes to zero can give a past time when the clocks go back. */
export function nextFullHour(now = new Date()): string {
  const intoHour = (now.getMinutes() * 60 + now.getSeconds()) * 1000 + now.getMilliseconds()
  return new Date(now.getTime() + HOUR_MS - intoHour).toISOString()
}

export function isInFuture(time: string): boolean {
  return Date.parse(time) > Date.now()
}

/** Empty for a time that cannot be read. */
export function formatDateTime(time: string | null | undefined, locale: string): string {
  return formatTime(time, locale, { dateStyle: 'medium', timeStyle: 'short' })
}

/** With its weekday and without its year, for a post whose place in the calendar is in view. */
export function formatWeekdayTime(time: string, locale: string): string {
  return formatTime(time, locale, {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  })
}

/** "HH:mm" in every language. */
export function clockTimeOf(time: string): string {
  return formatTime(time, 'en-GB', { hour: '2-digit', minute: '2-digit' })
}

/** The local day as "2026-03-09". */
export function dayKeyOf(date: Date): string {
  const parts = [date.getMonth() + 1, date.getDate()].map((part) => String(part).padStart(2, '0'))
  return [String(date.getFullYear()).padStart(4, '0'), ...parts].join('-')
}

export function monthKeyOf(date: Date): string {
  return dayKeyOf(date).slice(0, -3)
}

export function calendarPublicationHref(
  calendarPath: string,
  { id, scheduleAt }: { id: string; scheduleAt: string },
): string {
  const date = new Date(scheduleAt)
  const query = new URLSearchParams({
    from: monthKeyOf(date),
    day: dayKeyOf(date),
    publication: id,
  })
  return `${calendarPath}?${query}`
}

/** Making a formatter costs a hundred times more than using it, and a month has hundreds of posts. */
const formatters = new Map<string, Intl.DateTimeFormat>()

function formatTime(
  time: string | null | undefined,
  locale: string,
  form: Intl.DateTimeFormatOptions,
): string {
  const moment = Date.parse(time ?? '')
  if (Number.isNaN(moment)) return ''
  const key = [locale, ...Object.keys(form)].join()
  // The hours are those that the person picks a time by, in every language.
  if (!formatters.has(key))
    formatters.set(key, new Intl.DateTimeFormat(locale, { ...form, hourCycle: 'h23' }))
  return formatters.get(key)!.format(moment)
}
