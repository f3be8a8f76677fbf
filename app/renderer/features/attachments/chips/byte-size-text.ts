const KB = 1024
const MB = KB * 1024
const GB = MB * 1024

/** The next unit comes before the last one would take four digits. */
export function byteSizeText(bytes: number, language: string): string {
  const { format } = new Intl.NumberFormat(language, { maximumFractionDigits: 1 })
  const [kilo, mega, giga] = language === 'fr' ? ['ko', 'Mo', 'Go'] : ['KB', 'MB', 'GB']
  if (bytes >= 1000 * MB) return `${format(bytes / GB)} ${giga}`
  if (bytes >= 1000 * KB) return `${format(bytes / MB)} ${mega}`
  return `${format(Math.max(1, bytes / KB))} ${kilo}`
}
