/**
 * A whole number of ticks. The unit divides exactly by the usual frame rates and audio sample
 * rates, so the times of a project never carry a fraction.
 */
export type Tick = number

export const TICKS_PER_SECOND = 705_600_000
const MICROSECONDS_PER_SECOND = 1_000_000

export function secondsToTicks(seconds: number): Tick {
  return Math.round(seconds * TICKS_PER_SECOND)
}

export function ticksToSeconds(ticks: Tick): number {
  return ticks / TICKS_PER_SECOND
}

export function ticksToMicroseconds(ticks: Tick): number {
  return rescale(ticks, TICKS_PER_SECOND, MICROSECONDS_PER_SECOND)
}

export function microsecondsToTicks(microseconds: number): Tick {
  return rescale(microseconds, MICROSECONDS_PER_SECOND, TICKS_PER_SECOND)
}

/** Ticks of a count of units, such as audio samples or a container's timestamps. */
export function unitsToTicks(count: number, unitsPerSecond: number): Tick {
  return rescale(count, unitsPerSecond, TICKS_PER_SECOND)
}

/** Scales only the rest below a second, so that large times stay exact. */
function rescale(count: number, fromRate: number, toRate: number): number {
  const wholeSeconds = Math.floor(count / fromRate)
  const rest = count - wholeSeconds * fromRate
  return wholeSeconds * toRate + Math.round((rest * toRate) / fromRate)
}

export function frameDurationTicks(framesPerSecond: number): Tick {
  if (!Number.isFinite(framesPerSecond) || framesPerSecond <= 0) {
    throw new Error(`Invalid frame rate ${framesPerSecond}`)
  }
  const duration = Math.round(TICKS_PER_SECOND / framesPerSecond)
  if (!Number.isSafeInteger(duration) || duration <= 0) {
    throw new Error(`Invalid frame duration ${duration}`)
  }
  return duration
}

export function framesToTicks(frame: number, frameTicks: Tick): Tick {
  return frame * frameTicks
}
