/*
 * Chooses the spacing of the ruler's ticks and writes times as text. `rulerIntervals` looks for
 * the smallest step that is wide enough on screen, in frames first and then in seconds.
 * `formatTimelineTime` takes the major interval chosen that way and shows only as much detail as
 * it calls for. The other formatters are independent of the zoom.
 */
import { frameRateOr30 } from './frame-grid.ts'
import { pixelsPerSecondAt, type TimelineZoom } from './zoom.ts'

const FRAME_STEPS = [1, 2, 4, 5, 10, 15, 30, 60, 120, 300]
const SECOND_STEPS = [
  1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 900, 1800, 3600, 7200, 10_800, 21_600, 43_200,
]
const MAJOR_GAP_PX = 80
const MINOR_GAP_PX = 6
const HOUR = 3600

/** Seconds between the ruler's labelled ticks and between its small ones. */
export function rulerIntervals(
  zoom: TimelineZoom,
  frameRate: number,
): { major: number; minor: number } {
  const pixelsPerSecond = pixelsPerSecondAt(zoom)
  const rate = frameRateOr30(frameRate)
  const framesFor = (gap: number) =>
    FRAME_STEPS.find((step) => step < rate && (step * pixelsPerSecond) / rate >= gap)
  const majorFrames = framesFor(MAJOR_GAP_PX)
  if (majorFrames) {
    return { major: majorFrames / rate, minor: (framesFor(MINOR_GAP_PX) ?? majorFrames) / rate }
  }
  const secondsFor = (gap: number) =>
    SECOND_STEPS.find((step) => step * pixelsPerSecond >= gap) ?? SECOND_STEPS.at(-1)!
  return { major: secondsFor(MAJOR_GAP_PX), minor: secondsFor(MINOR_GAP_PX) }
}

const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0')
const hoursAndMinutes = (seconds: number) =>
  `${Math.floor(seconds / HOUR)}:${twoDigits((seconds % HOUR) / 60)}`
const withHours = (seconds: number) => `${hoursAndMinutes(seconds)}:${twoDigits(seconds % 60)}`
const minutesAndSeconds = (seconds: number) =>
  `${twoDigits(seconds / 60)}:${twoDigits(seconds % 60)}`

export function formatTimelineTime(
  seconds: number,
  projectSeconds: number,
  majorSeconds: number,
  frameRate: number,
): string {
  if (majorSeconds < 1) {
    const rate = frameRateOr30(frameRate)
    // A rate such as 29.97 needs a whole number of frames for the remainder below.
    const framesPerSecond = Math.max(1, Math.round(rate))
    const frame = Math.max(0, Math.round(seconds * rate))
    // At 30 fps, 1.5 s is frame 45 and reads 15f, while frame 60 reads 2s.
    if (frame % framesPerSecond !== 0) return `${frame % framesPerSecond}f`
    const whole = frame / framesPerSecond
    // Passing 1 as the major interval makes the second call skip this branch.
    return whole < 60 ? `${whole}s` : formatTimelineTime(whole, projectSeconds, 1, rate)
  }
  if (projectSeconds <= HOUR) return minutesAndSeconds(seconds)
  return majorSeconds < 60 ? withHours(seconds) : hoursAndMinutes(seconds)
}

/** Minutes, seconds and hundredths; in a project of over an hour, hours, minutes and seconds. */
export function formatTimecode(seconds: number, projectSeconds: number): string {
  // Without the nudge 2.3 s, which is stored a little short, would read 02:29.
  const time = Math.max(0, seconds) + 1e-9
  if (projectSeconds > HOUR) return withHours(time)
  return `${minutesAndSeconds(time)}:${twoDigits((time % 1) * 100)}`
}

export function formatTimeRange(fromSeconds: number, toSeconds: number): string {
  // Each end picks its own form, so a range can read 1:05 - 1:02:05.
  const format = (seconds: number) =>
    seconds >= HOUR ? withHours(seconds) : `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`
  return `${format(fromSeconds)} - ${format(toSeconds)}`
}
