import type { Effect } from '../effects/index.ts'
import { type KeyframeTrack, mergeCoincidentKeyframes } from '../keyframes/index.ts'
import type { Tick } from '../time.ts'

type Retime = (ticks: Tick) => Tick

/** The keyframe tracks of a record at other times; keys that come to share one are folded. */
export function retimeTracks<Tracks extends Record<string, KeyframeTrack | undefined>>(
  tracks: Tracks,
  retime: Retime,
): Tracks {
  const entries = Object.entries(tracks).map(([name, track]) => [
    name,
    track &&
      mergeCoincidentKeyframes(track.map((key) => ({ ...key, atTicks: retime(key.atTicks) }))),
  ])
  return Object.fromEntries(entries) as Tracks
}

export function retimeEffect(effect: Effect, retime: Retime): Effect {
  return effect.animation
    ? { ...effect, animation: retimeTracks(effect.animation, retime) }
    : effect
}
