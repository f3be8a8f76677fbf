/**
 * Formats seconds for labels: 42.25 keeps one decimal, 75 gives 01:15 and 3661 gives 01:01:01.
 */
const twoDigits = (count: number) => String(Math.floor(count)).padStart(2, '0')

export function formatMediaDuration(seconds: number): string {
  if (seconds < 60) return `${seconds.toFixed(1)}s`
  const clock = `${twoDigits((seconds / 60) % 60)}:${twoDigits(seconds % 60)}`
  return seconds < 3600 ? clock : `${twoDigits(seconds / 3600)}:${clock}`
}
