/*
 * Finds out whether the one corner-radius track of a clip has visible keys both at the saved
 * radius and away from it. Cheap conditions on the clip and its style come first, then the track's
 * keys are compared with the saved radii and limited to the visible window. Malformed or ambiguous
 * input at any step gives `undefined`, the same answer as for a harmless track.
 */
import { isFiniteNumber, isRecord, listOf, ownValue, type SavedRecord } from '../saved-values.ts'
import { keysRadius } from './clip-transform.ts'

/**
 * In the order of the four saved radii, since the position found here is used as an index into
 * them.
 */
const CORNER_PROPERTIES = ['cornerRadiusTL', 'cornerRadiusTR', 'cornerRadiusBR', 'cornerRadiusBL']
const RADIUS_TOLERANCE = 0.000_001

/**
 * The index of a radius track that both meets and leaves the saved relative radius while the clip
 * shows. The older editor drew such a track differently depending on the frames before.
 */
export function findStatefulRadiusTrack(clip: SavedRecord, style: SavedRecord): number | undefined {
  if (style.relativeCornerRadius !== true || (clip.playbackSpeed ?? 1) !== 1) return undefined
  const radii = numbersOf(style.cornerRadius, 4)
  // No radius may be negative and at least one must be above zero.
  if (!radii || Math.min(...radii) < 0 || Math.max(...radii) === 0) return undefined

  const tracks = listOf(ownValue(clip.propertyAnimator, 'tracks'))
  // A second radius track rules the clip out, as `another` is then set.
  const [track, another] = tracks.filter(isRecord).filter(keysRadius)
  const window = visibleWindowOf(clip)
  const keys = track && !another ? keysOf(track, radii) : undefined
  if (!window || !keys) return undefined

  // The end is exclusive: with duration 10, left trim 2 and right trim 3, a key at 2 counts and
  // one at 7 does not.
  const visible = keys.filter(({ time }) => time >= window.from && time < window.to)
  const meetsAndLeaves = visible.some((key) => key.isSaved) && visible.some((key) => !key.isSaved)
  // Searched in the unfiltered list, so the index fits the stored `tracks`.
  return meetsAndLeaves ? tracks.indexOf(track) : undefined
}

function numbersOf(value: unknown, length: number): number[] | undefined {
  return Array.isArray(value) && value.length === length && value.every(isFiniteNumber)
    ? value
    : undefined
}

function visibleWindowOf({ leftTrim = 0, rightTrim = 0, duration }: SavedRecord) {
  if (!isFiniteNumber(leftTrim) || !isFiniteNumber(rightTrim) || !isFiniteNumber(duration))
    return undefined
  return leftTrim >= 0 && rightTrim >= 0 ? { from: leftTrim, to: duration - rightTrim } : undefined
}

/** Each key's time and whether it holds the saved radii; nothing when the track is malformed. */
function keysOf({ property, type, keyframes }: SavedRecord, radii: number[]) {
  const corner = CORNER_PROPERTIES.findIndex((name) => name === property)
  const allCorners = property === 'cornerRadius' && type === 'vector4'
  if (!allCorners && (corner < 0 || type !== 'number')) return undefined
  // A single-corner track is compared with its own corner only: `cornerRadiusBR` is at 2, so radii
  // of 1, 2, 3 and 4 give `[3]`.
  const saved = allCorners ? radii : radii.slice(corner, corner + 1)

  const keys = new Map<number, { time: number; isSaved: boolean }>()
  for (const keyframe of listOf(keyframes)) {
    const time = ownValue(keyframe, 'time')
    const value = ownValue(keyframe, 'value')
    const values = numbersOf(allCorners ? value : [value], saved.length)
    // One bad key, or two keys at the same time, discards the whole track.
    if (!isFiniteNumber(time) || keys.has(time) || !values) return undefined
    const isSaved = values.every(
      (radius, index) => Math.abs(radius - (saved[index] ?? 0)) <= RADIUS_TOLERANCE,
    )
    keys.set(time, { time, isSaved })
  }
  return [...keys.values()]
}
