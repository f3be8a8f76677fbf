const KB = 1024
const MB = KB * 1024
const GB = MB * 1024

/** The next unit comes before the last one would take four digits. */
export function byteSizeText(bytes: number, language: string): string {
  const { format } = new Intl.NumberFormat(language, { maximumFractionDigits: 1 })
  if (bytes >= 1000 * MB) return `${format(bytes / GB)} GB`
  return bytes >= 1000 * KB ? `${format(bytes / MB)} MB` : `${format(Math.max(1, bytes / KB))} KB`
}
