import {
  type BackgroundAnimation,
  evaluateBackgroundAnimation,
  type TextAnimation,
  type TextBackground,
  type TextStyle,
  type Tick,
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
    const pose = background.animation && poseAt(background.animation, elapsed, duration)
    if (pose) into.set(background, pose)
  }
  return into
}

/** For keys: a gap for each background at rest, so that one's pose cannot pass for another's. */
export const poseListOf = (styles: Styles, poses: BackgroundPoses) =>
  backgroundsOf(styles).map((background) => poses.get(background))

/** A box without an animation of its own comes and goes with the whole text. */
export function addBoxPose(
  poses: BackgroundPoses,
  style: TextStyle,
  animations: readonly TextAnimation[],
  elapsed: Tick,
  duration: Tick,
): void {
  const box = style.backgrounds?.find(({ look }) => look.kind === 'box')
  if (!box || box.animation) return
  const phases = { in: boxAnimationOf(animations, 'in'), out: boxAnimationOf(animations, 'out') }
  const pose = (phases.in || phases.out) && poseAt(phases, elapsed, duration)
  if (pose) poses.set(box, pose)
}

function boxAnimationOf(
  animations: readonly TextAnimation[],
  phase: 'in' | 'out',
): BackgroundAnimation['in'] {
  const whole = animations.find(
    (one) =>
      !one.disabled && one.kind === 'timed' && one.phase === phase && one.split.by === 'whole',
  )
  if (whole?.kind !== 'timed' || whole.phase === 'loop') return undefined
  const steps = whole.steps.flatMap((step) => {
    const fields = BOX_POSE_FIELDS.filter((field) => step.pose[field] !== undefined)
    const pose = Object.fromEntries(fields.map((field) => [field, step.pose[field]]))
    return fields.length > 0 ? [{ ...step, pose }] : []
  })
  const { durationTicks, delayTicks } = whole
  return steps.length > 0 ? { durationTicks, delayTicks, steps } : undefined
}

function poseAt(
  animation: BackgroundAnimation,
  elapsed: Tick,
  duration: Tick,
): BackgroundPose | undefined {
  const pose = evaluateBackgroundAnimation(animation, elapsed, duration)
  return (
    pose && {
      alpha: Math.min(1, Math.max(0, pose.opacity)),
      scaleX: Math.max(0, pose.scaleX),
      scaleY: Math.max(0, pose.scaleY),
      reveal: null,
      origin: [0.5, 0.5],
      offsetEm: [pose.x, pose.y],
      rotation: pose.rotation,
      progress: 1,
    }
  )
}

const backgroundsOf = (styles: Styles): TextBackground[] =>
  styles.flatMap((style) => style?.backgrounds ?? [])
