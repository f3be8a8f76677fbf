function clockOf(duration: number) {
  const whole = Number.isFinite(duration) ? Math.max(0, Math.floor(duration)) : 0
  return {
    hours: Math.floor(whole / 3600),
    minutes: Math.floor(whole / 60) % 60,
    seconds: whole % 60,
  }
}

const twoDigits = (value: number): string => String(value).padStart(2, '0')

/** Seconds as on a clock: 1:05, 1:02:05. */
export function formatDurationText(duration: number): string {
  const { hours, minutes, seconds } = clockOf(duration)
  const lead = hours > 0 ? `${hours}:${twoDigits(minutes)}` : minutes
  return `${lead}:${twoDigits(seconds)}`
}

/** Seconds as minutes that go on past the hour: 1:05, 62:05. */
export function formatMinutes(duration: number): string {
  const { hours, minutes, seconds } = clockOf(duration)
  return `${hours * 60 + minutes}:${twoDigits(seconds)}`
}

/** Seconds in little room: 3s, 2m3s, 1h2m3s. */
export function formatCompactDuration(duration: number): string {
  const { hours, minutes, seconds } = clockOf(duration)
  if (hours > 0) return `${hours}h${minutes}m${seconds}s`
  return minutes > 0 ? `${minutes}m${seconds}s` : `${seconds}s`
}

/** Seconds as a player shows them, without hours: 01:05, 62:05. */
export function formatClock(duration: number): string {
  const { hours, minutes, seconds } = clockOf(duration)
  return `${twoDigits(hours * 60 + minutes)}:${twoDigits(seconds)}`
}
