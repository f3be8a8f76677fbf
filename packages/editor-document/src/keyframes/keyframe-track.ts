import { signedTickCount, z } from '../schema.ts'
import type { Tick } from '../time.ts'
import { applyEasing, Easing, solveCubicBezier } from './easing.ts'

const KeyframeEasing = z.union([Easing, z.literal('hold')])

export const Keyframe = z.object({
  atTicks: signedTickCount,
  value: z.number(),
  easing: KeyframeEasing,
  coincident: z
    .array(z.object({ value: z.number(), easing: KeyframeEasing }))
    .min(1)
    .optional(),
})
export type Keyframe = z.infer<typeof Keyframe>

export const KeyframeTrack = z
  .array(Keyframe)
  .min(1)
  .refine(
    (keys) => keys.every((key, index) => index === 0 || keys[index - 1]!.atTicks < key.atTicks),
    'Keyframes must be in strictly increasing time order',
  )
export type KeyframeTrack = z.infer<typeof KeyframeTrack>

/** What leaves a key: its last value at that tick, and the easing towards the next key. */
export function leavingEntryOf(key: Keyframe): Pick<Keyframe, 'value' | 'easing'> {
  return key.coincident?.at(-1) ?? key
}

/**
 * The value of a track at a tick of its item's content time. At the very tick of a key the segment
 * before it still counts, so a held value gives way one tick later.
 */
export function interpolateKeyframes(track: KeyframeTrack, ticks: Tick): number {
  const first = track[0]!
  if (ticks <= first.atTicks) return first.value
  const last = track.at(-1)!
  if (ticks >= last.atTicks) return leavingEntryOf(last).value

  const nextIndex = firstKeyFrom(track, ticks)
  const previous = track[nextIndex - 1]!
  const next = track[nextIndex]!
  const { value, easing } = leavingEntryOf(previous)
  if (easing === 'hold') return value
  const progress = (ticks - previous.atTicks) / (next.atTicks - previous.atTicks)
  const eased =
    typeof easing === 'object' && 'bezier' in easing
      ? solveCubicBezier(easing.bezier, progress)
      : applyEasing(easing, progress)
  return value + (next.value - value) * eased
}

/** Index of the first key at or after a tick. */
export function firstKeyFrom(track: KeyframeTrack, ticks: Tick): number {
  let low = 0
  let high = track.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (track[middle]!.atTicks < ticks) low = middle + 1
    else high = middle
  }
  return low
}

export function trackSampler(
  track: KeyframeTrack | undefined,
  defaultValue: number,
): (ticks: Tick) => number {
  return track ? (ticks) => interpolateKeyframes(track, ticks) : () => defaultValue
}

/** Folds keys that share a tick into the first of them; the keys must be in time order. */
export function mergeCoincidentKeyframes(keys: readonly Keyframe[]): Keyframe[] {
  const merged: Keyframe[] = []
  for (const key of keys) {
    const previous = merged.at(-1)
    if (previous?.atTicks === key.atTicks) {
      const { value, easing, coincident = [] } = key
      merged[merged.length - 1] = {
        ...previous,
        coincident: [...(previous.coincident ?? []), { value, easing }, ...coincident],
      }
    } else {
      merged.push(key)
    }
  }
  return merged
}
