const KB = 1024
const MB = KB * 1024
const GB = MB * 1024

export function byteSizeText(bytes: number, language: string): string {
  const { format } = new Intl.NumberFormat(language, { maximumFractionDigits: 1 })
  if (bytes >= GB) return `${format(bytes / GB)} GB`
  return bytes >= MB ? `${format(bytes / MB)} MB` : `${format(Math.max(1, bytes / KB))} KB`
}
