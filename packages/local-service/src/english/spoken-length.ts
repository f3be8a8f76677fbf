const counted = (count: number, unit: string): string[] =>
  count > 0 ? [`${count} ${unit}${count === 1 ? '' : 's'}`] : []

/** As one tells it: "2 minutes 5 seconds"; empty below a second. */
export function lengthIn(milliseconds: number): string {
  const seconds = Math.max(0, Math.floor(milliseconds / 1_000))
  const parts = [...counted(Math.floor(seconds / 60), 'minute'), ...counted(seconds % 60, 'second')]
  return parts.join(' ')
}
