/*
 * Merges the keys of several channels into one list of steps for a phase. `keyTimesOf` gathers the
 * times, and `stepsOf` then asks `poseAt` and `easingAt` about them and scales the times to ticks.
 * Where the channels cannot be merged, an `UnrepresentableMotion` is thrown for the caller to
 * report.
 */
import { type AnimationStep, deepEqual, type Easing, type Pose } from '@kavrix/editor-document'

import { UnrepresentableMotion } from './findings.ts'
import type { Channel } from './read-channel.ts'

export type Phase = 'in' | 'out' | 'loop'

/** Every time at which some channel has a key, ascending. */
export function keyTimesOf(channels: readonly Channel[]): number[] {
  const times = new Set(channels.flatMap(({ keys }) => keys.map(({ time }) => time)))
  return [...times].sort((one, other) => one - other)
}

/** The keys of all channels as steps, stretched over the window. They must agree in times and curves. */
export function stepsOf(
  phase: Phase,
  channels: readonly Channel[],
  times: readonly number[],
  windowTicks: number,
): AnimationStep[] {
  // Needs at least two distinct times; with one, the division below would be 0 by 0.
  const first = times[0]!
  const last = times.at(-1)!
  const steps = times.map((time) => {
    const pose: Pose = Object.assign({}, ...channels.map((channel) => poseAt(channel, time, phase)))
    // Times 0, 1 and 2 over a window of 352,800,000 ticks land at 0, 176,400,000 and 352,800,000.
    return {
      atTicks: Math.round(((time - first) / (last - first)) * windowTicks),
      pose: Object.keys(pose).length > 0 ? pose : { x: 0 },
      easing: time === last ? 'linear' : easingAt(channels, time, phase),
    }
  })
  if (phase === 'in') return steps
  // Outside an entry, a step holds the curve that arrives at it.
  return steps.map((step, index) => ({ ...step, easing: steps[index - 1]?.easing ?? 'linear' }))
}

function poseAt({ keys, holdsBefore, holdsAfter }: Channel, time: number, phase: Phase): Pose {
  const key = keys.find((candidate) => candidate.time === time)
  if (key) return key.pose
  const isBefore = time < keys[0]!.time
  // The channel has keys on both sides but none here, and no value is interpolated.
  if (!isBefore && time < keys.at(-1)!.time) throw tracksDiffer(phase)
  if (isBefore ? holdsBefore : holdsAfter) return keys.at(isBefore ? 0 : -1)!.pose
  const message = `Generic ${phase} animation tracks leave a key range with no value`
  throw new UnrepresentableMotion('out-of-range', message)
}

function easingAt(channels: readonly Channel[], time: number, phase: Phase): Easing {
  // Channels that merely hold a value at this time have no say in the curve. At least one key is
  // found, since the time came from the channels' own keys.
  const keys = channels.flatMap((channel) => channel.keys.find((key) => key.time === time) ?? [])
  const { easing } = keys[0]!
  if (keys.some((key) => !deepEqual(key.easing, easing))) throw tracksDiffer(phase)
  return easing
}

function tracksDiffer(phase: Phase): UnrepresentableMotion {
  const message = `Generic ${phase} animation tracks use different key times or curves`
  return new UnrepresentableMotion('tracks-differ', message)
}
