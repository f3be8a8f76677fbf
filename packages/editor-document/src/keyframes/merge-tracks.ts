/*
 * Combines several keyframe tracks into one by walking the ticks at which at least one of them has
 * a key. Between two neighbouring ticks it either takes over the one easing that describes the
 * change or samples valueAt and lays straight pieces. Each stretch adds its starting key but not
 * its end, which the next stretch or the closing key supplies.
 */
import type { Tick } from '../time.ts'
import {
  firstKeyFrom,
  type Keyframe,
  type KeyframeTrack,
  leavingEntryOf,
} from './keyframe-track.ts'

/**
 * Halving twelve times allows at most 4096 pieces between two neighbouring ticks.
 */
const LARGEST_DEPTH = 12

type Span = { isHeld: boolean; movingTracks: number; easing: Keyframe['easing'] | undefined }

/**
 * One track of a value that several tracks decide together. Where the tracks move in a way that no
 * single easing describes, straight pieces stay within the tolerance of the true value.
 */
export function mergeKeyframeTracks(
  tracks: readonly (KeyframeTrack | undefined)[],
  valueAt: (ticks: Tick) => number,
  tolerance: number,
): KeyframeTrack | undefined {
  const present = tracks.filter((track) => track !== undefined)
  if (present.length === 0) return undefined
  const ticks = [...new Set(present.flatMap((track) => track.map((key) => key.atTicks)))].sort(
    (one, other) => one - other,
  )
  // A single key with several values rules out taken-over easings for the whole result, and each
  // stretch is then sampled.
  const hasJumps = present.some((track) => track.some((key) => key.coincident))
  const merged: Keyframe[] = []

  for (const [index, from] of ticks.entries()) {
    const arriving = valueAt(from)
    const to = ticks[index + 1]
    if (to === undefined) {
      merged.push({ atTicks: from, value: arriving, easing: 'linear' })
      break
    }
    // A held track shows its new value only after the key's own tick.
    const leaving = present.some((track) => holdEndsAt(track, from)) ? valueAt(from + 1) : arriving
    const span = spanOf(present, from, to)
    const first = merged.length
    const easing = hasJumps ? undefined : singleEasingOf(span)
    if (easing) merged.push({ atTicks: from, value: leaving, easing })
    else merged.push(...straightPieces(valueAt, tolerance, [from, leaving], [to, valueAt(to)], 0))

    const previous = merged[first - 1]
    // The piece before must still end at the arriving value, so the key holds both: arriving
    // first, leaving as coincident. After a held piece this is not needed, since a hold never
    // moves towards the next key.
    if (previous && previous.easing !== 'hold' && arriving !== leaving) {
      const key = merged[first]!
      const { value, easing } = key
      merged[first] = { ...key, value: arriving, coincident: [{ value, easing }] }
    }
  }
  return merged
}

function holdEndsAt(track: KeyframeTrack, ticks: Tick): boolean {
  const index = firstKeyFrom(track, ticks)
  return (
    index > 0 &&
    track[index]?.atTicks === ticks &&
    leavingEntryOf(track[index - 1]!).easing === 'hold'
  )
}

function spanOf(tracks: readonly KeyframeTrack[], from: Tick, to: Tick): Span {
  const span: Span = { isHeld: false, movingTracks: 0, easing: undefined }
  for (const track of tracks) {
    // Ticks are whole, so from + 1 finds the first key strictly after the start.
    const nextIndex = firstKeyFrom(track, from + 1)
    const earlier = track[nextIndex - 1]
    const later = track[nextIndex]
    // Before its first key and after its last one a track stands still.
    if (!earlier || !later) continue
    const { value, easing } = leavingEntryOf(earlier)
    if (value === later.value) continue
    if (easing === 'hold') {
      span.isHeld = true
    } else {
      span.movingTracks++
      // An easing fits only if its segment fills the stretch exactly; a part cut out of a curve is
      // a different curve.
      span.easing = earlier.atTicks === from && later.atTicks === to ? easing : undefined
    }
  }
  return span
}

/**
 * A lone moving track hands over its easing without any sampling, which presumes that the merged
 * value follows that track linearly. A hold beside a moving track has no single easing.
 */
function singleEasingOf({ isHeld, movingTracks, easing }: Span): Keyframe['easing'] | undefined {
  if (movingTracks === 0) return isHeld ? 'hold' : 'linear'
  return movingTracks === 1 && !isHeld ? easing : undefined
}

type Sample = readonly [ticks: Tick, value: number]

function straightPieces(
  valueAt: (ticks: Tick) => number,
  tolerance: number,
  from: Sample,
  to: Sample,
  depth: number,
): Keyframe[] {
  const [fromTicks, fromValue] = from
  const [toTicks, toValue] = to
  const middleTicks = Math.round((fromTicks + toTicks) / 2)
  const middle: Sample = [middleTicks, valueAt(middleTicks)]
  const strays = (value: number, part: number) =>
    Math.abs(value - (fromValue + (toValue - fromValue) * part)) > tolerance
  // The middle alone is not enough: a symmetric ease-in-out lies on the straight line at 0.5 but
  // strays from it at 0.25 and 0.75.
  const isBent = () =>
    strays(middle[1], 0.5) ||
    strays(valueAt(Math.round((fromTicks + middleTicks) / 2)), 0.25) ||
    strays(valueAt(Math.round((middleTicks + toTicks) / 2)), 0.75)

  // Also ends when the two ticks are neighbours, as no whole tick lies between them.
  if (depth < LARGEST_DEPTH && fromTicks < middleTicks && middleTicks < toTicks && isBent()) {
    return [
      ...straightPieces(valueAt, tolerance, from, middle, depth + 1),
      ...straightPieces(valueAt, tolerance, middle, to, depth + 1),
    ]
  }
  return [{ atTicks: fromTicks, value: fromValue, easing: 'linear' }]
}
