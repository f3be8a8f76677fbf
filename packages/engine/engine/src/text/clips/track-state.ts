/*
 * Works out the state of a text clip at one moment, and a key under which that state can be
 * stored. Property tracks are applied first, then the revealed line height; the render mode and
 * the background poses are derived from the result. Line height ends up in the definition, but
 * letter spacing is left to be asked for through a function, because it is applied to the
 * characters after layout.
 */
import {
  animationProgressKey,
  type AnimationWindows,
  animationWindows,
  interpolateKeyframes,
  type TextAnimation,
  type TextDefinition,
  type Tick,
  TICKS_PER_SECOND,
} from '@kavrix/editor-document'

import {
  addBoxPose,
  type BackgroundPoses,
  backgroundPoses,
  poseListOf,
} from './background-poses.ts'
import { applyPropertyTracks } from './property-tracks.ts'
import { type TextClipRequest, textureKeysOf } from './text-clip-request.ts'

type SpacingName = 'letterSpacing' | 'lineHeight'

export type TextTrackState = {
  /** With the keyframed properties and the revealed line height applied. */
  definition: TextDefinition
  animations: readonly TextAnimation[]
  elapsed: Tick
  duration: Tick
  windows: AnimationWindows
  renderMode: 'char' | 'word'
  /**
   * Undefined where the text has no reveal of that name, which is not the same as a spacing of 0.
   */
  spacingValue: (name: SpacingName) => number | undefined
  poses: BackgroundPoses
}

export type KeyedTrackState = { state: TextTrackState; key: string }

const REVEAL_IN_TICKS = TICKS_PER_SECOND
const REVEAL_OUT_TICKS = TICKS_PER_SECOND / 2

export function scheduleTextTrack(request: TextClipRequest): TextTrackState {
  const { animations = [], elapsedTicks: elapsed, durationTicks: duration } = request
  // Scheduled animations are left out, so they have no part in the in and out windows.
  const windows = animationWindows(
    animations.filter(({ kind }) => kind !== 'scheduled'),
    duration,
  )
  const tracked = applyPropertyTracks(request.definition, request.contentTicks)
  const spacingValue = (name: SpacingName) =>
    revealedSpacing(tracked, name, { animations, elapsed, duration, windows })

  const lineHeight = spacingValue('lineHeight')
  // A copy, because the spacing function goes on reading the tracked definition as its base:
  // writing into it would add the reveal a second time.
  const definition =
    lineHeight === undefined ? tracked : { ...tracked, style: { ...tracked.style, lineHeight } }
  // Characters need to be separate only if something moves them one by one. A render mode that the
  // document names wins over this.
  const movesCharacters =
    animations.some(({ disabled, split }) => !disabled && split.by === 'char') ||
    definition.spacingReveal?.letterSpacing !== undefined
  const renderMode = definition.renderMode ?? (movesCharacters ? 'char' : 'word')

  const poses = backgroundPoses(stylesOf(definition), elapsed, duration)
  addBoxPose(poses, definition.style, animations, request, windows)
  return { definition, animations, elapsed, duration, windows, renderMode, spacingValue, poses }
}

/** The key holds how far each animation is, not the time, so that moments at rest share it. */
export function textTrackState(request: TextClipRequest): KeyedTrackState {
  const state = scheduleTextTrack(request)
  // A scheduled animation has no resting state here, so its elapsed time goes into the key and
  // each moment gets its own.
  const progress = state.animations.map((animation) =>
    animation.kind === 'scheduled'
      ? ['scheduled', state.elapsed]
      : animationProgressKey(animation, request, state.windows),
  )
  const key = JSON.stringify([
    'rich-text',
    state.definition,
    request.animations,
    progress,
    state.spacingValue('letterSpacing'),
    request.durationTicks,
    request.palette,
    poseListOf(stylesOf(state.definition), state.poses),
    request.bounds,
    textureKeysOf(request.textures),
  ])
  return { state, key }
}

export const stylesOf = ({ style, runs }: TextDefinition) => [
  style,
  ...runs.map((run) => run.style),
]

function revealedSpacing(
  { spacingReveal, style }: TextDefinition,
  name: SpacingName,
  {
    animations,
    elapsed,
    duration,
    windows,
  }: Pick<TextTrackState, 'animations' | 'elapsed' | 'duration' | 'windows'>,
): number | undefined {
  const reveal = spacingReveal?.[name]
  if (!reveal) return undefined
  const own = style[name] ?? 0
  // A line height that is missing or not positive counts as 1; letter spacing starts from its own
  // value or 0.
  const base = reveal.base ?? (name === 'lineHeight' && own <= 0 ? 1 : own)
  const has = (phase: string) => animations.some((one) => !one.disabled && one.phase === phase)

  // Points on the same tick replace each other, the later one winning. In a one-second clip
  // without animations, base 0, in 1 and out 2 give 1 at the start, 0 at half a second and 2 at
  // the end.
  const points = new Map<Tick, number>()
  if (reveal.in !== undefined) {
    points.set(0, base + reveal.in)
    points.set(Math.min(duration, has('in') ? windows.inEnd : REVEAL_IN_TICKS), base)
  }
  if (reveal.out !== undefined) {
    points.set(Math.max(0, has('out') ? windows.outStart : duration - REVEAL_OUT_TICKS), base)
    points.set(duration, base + reveal.out)
  }
  // In a short clip the way out can start before the way in ends, so insertion order is not time
  // order.
  const track = [...points]
    .sort(([earlier], [later]) => earlier - later)
    .map(([atTicks, value]) => ({ atTicks, value, easing: 'linear' as const }))
  return track.length > 0 ? interpolateKeyframes(track, elapsed) : base
}
