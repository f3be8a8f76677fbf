/*
 * Computes where and how a clip is drawn at one moment. The pose starts from the clip's transform
 * and opacity, and the result of each animation is then added to that same object in list order.
 * Box size is not part of the pose, whose scales start at 1.
 */
import {
  type AnimationResult,
  animationWindows,
  evaluateTextAnimator,
  type Tick,
  type Transform,
  type VisualClip,
} from '@kavrix/editor-document'

import type { ClipPose, Framing, Placement } from './frame-plan.ts'

const RADIANS_PER_DEGREE = Math.PI / 180

const placementPose = ({ x, y, rotation = 0 }: Transform): ClipPose => ({
  x,
  y,
  scaleX: 1,
  scaleY: 1,
  rotation,
  opacity: 1,
  skewX: 0,
  skewY: 0,
  animationBlur: 0,
})

/** A box that nothing animates. */
export const ownerPlacement = (transform: Transform, framing: Framing = {}): Placement => ({
  owner: true,
  view: 0,
  transform,
  framing,
  pose: placementPose(transform),
})

/** Movements may overshoot with their easing; opacity and blur may not. */
function addAnimation(pose: ClipPose, { pose: step, weight }: AnimationResult): void {
  const bounded = Math.min(1, Math.max(0, weight))
  pose.x += (step.x ?? 0) * weight
  pose.y += (step.y ?? 0) * weight
  // Scales add up as differences from 1: a step of 0.5 at weight 0.5 takes 1 down to 0.75. The
  // floor of 0 keeps an overshoot from mirroring the clip.
  pose.scaleX = Math.max(0, pose.scaleX + ((step.scaleX ?? 1) - 1) * weight)
  pose.scaleY = Math.max(0, pose.scaleY + ((step.scaleY ?? 1) - 1) * weight)
  pose.rotation += (step.rotation ?? 0) * RADIANS_PER_DEGREE * weight
  pose.skewX += (step.skewX ?? 0) * RADIANS_PER_DEGREE * weight
  pose.skewY += (step.skewY ?? 0) * RADIANS_PER_DEGREE * weight
  // Opacity moves from its present value towards the step, so earlier animations count.
  if (step.opacity !== undefined) pose.opacity += (step.opacity - pose.opacity) * bounded
  // Blurs do not add up; the strongest one holds.
  pose.animationBlur = Math.max(pose.animationBlur, (step.blur ?? 0) * bounded)
}

export function evaluateClipPose(
  clip: VisualClip,
  elapsedTicks: Tick,
  contentTicks: Tick,
): ClipPose {
  const pose = { ...placementPose(clip.transform), opacity: clip.opacity ?? 1 }
  // The animations of a text are drawn into its raster.
  if (clip.kind === 'text' || !clip.animations) return pose
  const { animations, durationTicks } = clip
  const windows = animationWindows(animations, durationTicks)
  const time = { elapsedTicks, durationTicks, contentTicks }
  for (const animation of animations) {
    const result = evaluateTextAnimator(animation, time, undefined, windows)
    if (result) addAnimation(pose, result)
  }
  return pose
}
