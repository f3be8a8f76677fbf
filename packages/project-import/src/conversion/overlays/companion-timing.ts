import { customDataValue, numberOr, type SavedRecord } from '../../saved-values.ts'
import { type SavedSpan, savedSpanOf } from '../saved-rows.ts'

/** A missing start or duration gives a span that agrees with nothing. */
export function strictSpanOf(clip: SavedRecord): SavedSpan {
  return savedSpanOf(clip, clip.duration, NaN)
}

/** A frame in seconds, and what saved times lost to rounding. */
export function frameRoomOf(fps: number): number {
  return 1 / fps + 1e-7
}

export function isWithinFrame(one: number, other: number, fps: number): boolean {
  return Math.abs(one - other) <= frameRoomOf(fps)
}

/** Whether a companion plays its whole source once, where the source's length was saved. */
export function playsNaturalDuration(clip: SavedRecord, key: string, fps: number): boolean {
  const natural = customDataValue(clip, key)
  if (typeof natural !== 'number') return true
  const speed = numberOr(clip.playbackSpeed, 1)
  const { from, to } = strictSpanOf(clip)
  return Math.abs((to - from) * speed - natural) <= speed * frameRoomOf(fps)
}

/** How a row of repeated overlay clips lies over the window of their effect. */
export function coverageOf(
  window: SavedSpan,
  tiles: readonly SavedSpan[],
  fps: number,
): { isSeamless: boolean; reachesEnd: boolean } {
  let isSeamless = true
  let end = window.from
  for (const { from, to } of tiles.toSorted((one, other) => one.from - other.from)) {
    isSeamless &&= isWithinFrame(from, end, fps)
    end = to
  }
  return { isSeamless, reachesEnd: isWithinFrame(end, window.to, fps) }
}
