/*
 * Works out how backgrounds are posed at one moment. `backgroundPoses` fills a map from the
 * backgrounds' own animations, and `addBoxPose` can add to such a map a pose for a box without
 * one, borrowed from the animations of the whole text. The map is keyed by object identity, so a
 * lookup needs the very objects that the styles held when it was filled.
 */
import {
  type AnimationTime,
  type AnimationWindows,
  evaluateBackgroundAnimation,
  evaluateTextAnimator,
  type Pose,
  type TextAnimation,
  type TextBackground,
  type TextStyle,
  type Tick,
  type TimedTextAnimation,
} from '@kavrix/editor-document'

import type { BackgroundPose } from '../backgrounds/index.ts'

export type BackgroundPoses = Map<TextBackground, BackgroundPose>
type Styles = readonly (Pick<TextStyle, 'backgrounds'> | undefined)[]

const BOX_POSE_FIELDS = ['opacity', 'scaleX', 'scaleY', 'rotation'] as const

export function backgroundPoses(
  styles: Styles,
  elapsed: Tick,
  duration: Tick,
  into: BackgroundPoses = new Map(),
): BackgroundPoses {
  for (const background of backgroundsOf(styles)) {
    const { animation } = background
    const pose = animation && evaluateBackgroundAnimation(animation, elapsed, duration)
    // A background without a pose gets no entry, which readers of the map take as being at rest.
    if (pose) into.set(background, drawnPoseOf(pose))
  }
  return into
}

/** For keys: a gap for each background at rest, so that one's pose cannot pass for another's. */
export const poseListOf = (styles: Styles, poses: BackgroundPoses) =>
  backgroundsOf(styles).map((background) => poses.get(background))

/** A box without an animation of its own comes and goes in step with the whole text. */
export function addBoxPose(
  poses: BackgroundPoses,
  style: TextStyle,
  animations: readonly TextAnimation[],
  time: AnimationTime,
  windows: AnimationWindows,
): void {
  const box = style.backgrounds?.find(({ look }) => look.kind === 'box')
  if (!box || box.animation) return
  // `out` comes second, so its pose replaces that of `in` when both give a result.
  for (const phase of ['in', 'out'] as const) {
    const animation = boxAnimationOf(animations, phase)
    const result = animation && evaluateTextAnimator(animation, time, undefined, windows, 'tween')
    if (result) poses.set(box, drawnPoseOf(result.pose))
  }
}

function boxAnimationOf(
  animations: readonly TextAnimation[],
  phase: 'in' | 'out',
): TimedTextAnimation | undefined {
  const whole = animations.find(
    (one) =>
      !one.disabled && one.kind === 'timed' && one.phase === phase && one.split.by === 'whole',
  )
  if (whole?.kind !== 'timed') return undefined
  // Keeps only the fields a box can follow: a step of x 10 and opacity 0 is cut to opacity 0, and
  // a step with y alone is dropped.
  const steps = whole.steps.flatMap((step) => {
    const fields = BOX_POSE_FIELDS.filter((field) => step.pose[field] !== undefined)
    const pose = Object.fromEntries(fields.map((field) => [field, step.pose[field]]))
    return fields.length > 0 ? [{ ...step, pose }] : []
  })
  return steps.length > 0 ? { ...whole, steps } : undefined
}

/**
 * Fills gaps with the resting value and limits overshoot: an opacity of 1.3 becomes 1, a scale of
 * -0.2 becomes 0.
 */
const drawnPoseOf = ({
  opacity = 1,
  scaleX = 1,
  scaleY = 1,
  x = 0,
  y = 0,
  rotation = 0,
}: Pose): BackgroundPose => ({
  alpha: Math.min(1, Math.max(0, opacity)),
  scaleX: Math.max(0, scaleX),
  scaleY: Math.max(0, scaleY),
  reveal: null,
  origin: [0.5, 0.5],
  offsetEm: [x, y],
  rotation,
  progress: 1,
})

const backgroundsOf = (styles: Styles): TextBackground[] =>
  styles.flatMap((style) => style?.backgrounds ?? [])
