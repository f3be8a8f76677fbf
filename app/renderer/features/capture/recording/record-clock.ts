/** "01:05"; the minutes go on counting past the hour. */
export function formatRecordClock(seconds: number): string {
  return [seconds / 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':')
}
