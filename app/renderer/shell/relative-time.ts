// Making a formatter takes longer than all of its work.
const formats = new Map<string, Intl.RelativeTimeFormat>()

/** Their "last month" has no article, and would stand in no sentence. */
const LOCALES_COUNTING_MONTHS = ['it', 'pt']

function formatOf(locale: string, numeric: 'auto' | 'always' = 'auto'): Intl.RelativeTimeFormat {
  const key = `${locale} ${numeric}`
  const format = formats.get(key) ?? new Intl.RelativeTimeFormat(locale, { numeric })
  formats.set(key, format)
  return format
}

/** Nothing is older than months here: a date of three years ago is "36 months ago". */
export function formatRelativeTime(
  date: string | number | Date,
  locale = 'en',
  justNow?: string,
  now = Date.now(),
): string {
  const difference = new Date(date).getTime() - now
  if (Number.isNaN(difference)) return ''
  const minutes = Math.round(difference / 60_000)
  const hours = Math.round(minutes / 60)
  const days = Math.round(hours / 24)
  const months = Math.round(days / 30)
  if (minutes === 0 && justNow) return justNow

  const format = formatOf(locale)
  if (Math.abs(minutes) < 60) return format.format(minutes, 'minute')
  if (Math.abs(hours) < 24) return format.format(hours, 'hour')
  if (Math.abs(days) < 30) return format.format(days, 'day')
  const numeric = LOCALES_COUNTING_MONTHS.includes(locale) ? 'always' : 'auto'
  return formatOf(locale, numeric).format(months, 'month')
}
