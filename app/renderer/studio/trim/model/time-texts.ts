/**
 * Turns seconds into clock texts, and colon-separated texts back into seconds. The formatters
 * share clockOf, which rounds before splitting and counts negatives as 0, so 59.6 gives 00:01:00
 * and not 00:00:60.
 */
function clockOf(seconds: number): [hours: number, minutes: number, seconds: number] {
  const whole = Math.round(Math.max(0, seconds))
  return [Math.floor(whole / 3600), Math.floor((whole % 3600) / 60), whole % 60]
}

/** "00:01:05" */
export function formatTrimTimecode(seconds: number): string {
  return clockOf(seconds)
    .map((part) => String(part).padStart(2, '0'))
    .join(':')
}

/** "1h2m", "2m5s", "7s" */
export function formatTrimDuration(length: number): string {
  const [hours, minutes, seconds] = clockOf(length)
  if (hours > 0) return `${hours}h${minutes > 0 ? `${minutes}m` : ''}`
  if (minutes > 0) return `${minutes}m${seconds > 0 ? `${seconds}s` : ''}`
  return `${seconds}s`
}

export function parseTrimTimecode(text: string): number | null {
  const parts = text.split(':').map(Number)
  if (parts.length > 3 || !parts.every(Number.isFinite)) return null
  // Each part is worth 60 of the next: "1:02:03" gives 3723.
  return parts.reduce((sum, part) => sum * 60 + part, 0)
}
