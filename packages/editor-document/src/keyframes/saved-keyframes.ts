/*
 * Converts untyped saved keyframes into a checked track: entries are sorted by time, turned into
 * ticks and scaled values, folded where they share a tick, and parsed by the schema. Malformed
 * input throws an error instead of being repaired.
 */
import { expectObject } from '../structure.ts'
import { TICKS_PER_SECOND } from '../time.ts'
import { type Keyframe, KeyframeTrack, mergeCoincidentKeyframes } from './keyframe-track.ts'

export type SavedKeyframeOptions = {
  speed: number
  scale?: number
  offset?: number
  clamp?: (value: number) => number
}

type SavedRecord = Record<string, unknown>

/** Reads keyframes as older projects store them: seconds, and handles shared by two keys. */
export function readSavedKeyframes(
  saved: unknown,
  { speed, scale = 1, offset = 0, clamp = (value) => value }: SavedKeyframeOptions,
): KeyframeTrack {
  if (!Array.isArray(saved) || saved.length === 0) throw new Error('Invalid saved keyframes')
  const entries = saved
    .map((entry) => expectObject(entry, 'Expected saved keyframe'))
    .map((entry) => ({ entry, time: expectFinite(entry.time, 'Invalid keyframe time') }))
    .sort((one, other) => one.time - other.time)
  // After sorting, equal times are neighbours, so comparing each entry with the next one is
  // enough.
  const timesShared = entries.some(({ time }, index) => entries[index + 1]?.time === time)

  const keys = entries.map(({ entry, time }, index): Keyframe => {
    const next = entries[index + 1]?.entry
    const isHeld = entry.hold === true
    // The last key and held keys have no curve to the next key, so their handles may be missing.
    const handles = next && !isHeld ? readHandles(entry, next) : undefined
    // Time grows with the speed: 1 second at speed 2 lands on the tick of second 2.
    const atTicks = Math.round(time * speed * TICKS_PER_SECOND)
    if (!Number.isSafeInteger(atTicks)) throw new Error('Invalid keyframe time')
    const value = clamp(expectFinite(entry.value, 'Invalid keyframe value') * scale + offset)
    return { atTicks, value, easing: isHeld ? 'hold' : easingOf(handles, timesShared) }
  })
  // Folding must come first, because the schema refuses two keys at one tick. It also joins
  // different times that round to the same tick.
  return KeyframeTrack.parse(mergeCoincidentKeyframes(keys))
}

type Handles = [number, number, number, number]

function readHandles(entry: SavedRecord, next: SavedRecord): Handles {
  const leaving = expectObject(entry.handleOut, 'Expected saved keyframe handle')
  const arriving = expectObject(next.handleIn, 'Expected saved keyframe handle')
  const read = (value: unknown) => expectFinite(value, 'Invalid keyframe handle')
  return [read(leaving.time), read(leaving.value), read(arriving.time), read(arriving.value)]
}

function easingOf(handles: Handles | undefined, timesShared: boolean): Keyframe['easing'] {
  if (!handles) return 'linear'
  const isStraight = handles.join() === '0,0,1,1'
  return isStraight && !timesShared ? 'linear' : { bezier: handles }
}

/**
 * Numbers stored as text are refused, not converted, and so are NaN and infinities.
 */
function expectFinite(value: unknown, message: string): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) throw new Error(message)
  return value
}
