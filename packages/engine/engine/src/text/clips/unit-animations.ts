/*
 * Poses the units of a finished text layout for one moment and returns the plan to raster it. Old
 * poses are cleared first, then scheduled or timed animations are applied, then letter spacing,
 * and last the fill tint and background time are taken. Scheduled animations take part only while
 * no timed one is enabled and no letter spacing is revealed. The layout itself is changed, so the
 * order of these steps matters.
 */
import {
  evaluateScheduledAnimations,
  evaluateTextAnimator,
  type ScheduledTextAnimation,
  type TextSplit,
  ticksToSeconds,
  type TimedTextAnimation,
} from '@kavrix/editor-document'

import type { Compositor } from '../../compositor/index.ts'
import type { DisplayObject } from '../../scene-graph/index.ts'
import {
  blurMarginOf,
  type TextBounds,
  type TextLayout,
  TextRaster,
  type TextRasterPlan,
} from '../raster/index.ts'
import { applyUnitPose, resetUnitPoses, textTrace, textUnitsOf } from '../rich-text/index.ts'
import type { TextClipLayout } from './layout-text-clip.ts'
import { DEFAULT_FONT_SIZE, textRenderScale } from './style-conversion.ts'
import type { TextClipRequest } from './text-clip-request.ts'
import type { TextTrackState } from './track-state.ts'

const SPLIT_KINDS = ['char', 'word', 'line', 'whole'] as const
/**
 * Poses are in degrees, display objects in radians.
 */
const DEGREE = Math.PI / 180

/** Poses the layout in place: nobody else may draw it before the plan is rendered. */
export function applyTextUnitAnimations(
  compositor: Compositor,
  request: TextClipRequest,
  state: TextTrackState,
  { layout, layoutBounds, contentBounds }: TextClipLayout,
  scale: number,
): TextRasterPlan & { contentBounds: TextBounds } {
  const { animations, definition } = state
  const timed = animations.filter((animation) => animation.kind === 'timed')
  const scheduled = animations.filter((animation) => animation.kind === 'scheduled')

  // The layout may still carry the poses of another moment, and scheduled animations read the
  // current pose as their rest, so offsets would pile up without this.
  resetUnitPoses(layout)
  // Also true for an empty list, so a text with scheduled animations alone gets them.
  if (timed.every(({ disabled }) => disabled) && !definition.spacingReveal?.letterSpacing) {
    applyScheduled(layout, scheduled, request)
  }
  for (const animation of timed) applyTimed(layout, animation, request, state)

  const letterSpacing = state.spacingValue('letterSpacing')
  // A value of 0 is applied too; only a text without a reveal skips this.
  if (letterSpacing !== undefined) layout.sprite.applyUniformLetterSpacing(letterSpacing)
  layout.sprite.captureAnimatedFillTint()
  layout.sprite.setBackgroundTime(ticksToSeconds(state.elapsed), ticksToSeconds(state.duration))
  return {
    ...TextRaster(compositor, layout, blurMarginOf(animations), layoutBounds, scale),
    contentBounds,
  }
}

/**
 * A whole text has no stagger to read, so it is ruled out first.
 */
export const travelsPerEm = (split: TextSplit): boolean =>
  split.by !== 'whole' && split.stagger.loopOffset?.per === 'em'

/** Where a unit stands along its text, as it is posed now. */
export const unitXOf = ({ sprite }: TextLayout, element: DisplayObject): number =>
  sprite.toLocal(element.position, element.parent).x

function applyTimed(
  layout: TextLayout,
  animation: TimedTextAnimation,
  request: TextClipRequest,
  { definition: { style }, windows }: TextTrackState,
): void {
  const { split } = animation
  // Includes the render scale, because positions in the layout are scaled by it too. At size 32
  // and scale 2, a unit at 192 is 3 em along.
  const em = (style.fontSize ?? DEFAULT_FONT_SIZE) * textRenderScale(style)
  for (const unit of textUnitsOf(layout, split.by)) {
    const distanceEm = travelsPerEm(split) ? unitXOf(layout, unit.element) / em : 0
    const place = { index: unit.index, total: unit.total, distanceEm }
    const result = evaluateTextAnimator(animation, request, place, windows)
    // Without a result the unit keeps the pose it has.
    if (result) applyUnitPose(layout, unit, result.pose, result.weight, split)
  }
}

function applyScheduled(
  layout: TextLayout,
  scheduled: ScheduledTextAnimation[],
  { elapsedTicks, durationTicks, contentTicks }: TextClipRequest,
): void {
  // Many units can raise the same issue; the set reports it once for each call.
  const issues = new Set<string>()
  // From the smallest unit to the largest. All animations of one kind are evaluated together for
  // each unit, not one after another.
  for (const kind of SPLIT_KINDS) {
    const animations = scheduled.filter(({ split }) => split.by === kind)
    if (animations.length === 0) continue
    for (const { element, index, total } of textUnitsOf(layout, kind)) {
      const rest = poseOf(element)
      const result = evaluateScheduledAnimations(
        animations,
        elapsedTicks,
        durationTicks,
        contentTicks,
        index,
        total,
        rest,
      )
      // What the result does not name stays at rest, so setting every property changes nothing
      // else.
      setPose(element, { ...rest, ...result.pose })
      for (const issue of result.issues) issues.add(issue)
    }
  }
  for (const issue of issues) textTrace.SCHEDULED_ANIMATION_ISSUE({ issue })
}

const poseOf = ({ x, y, alpha, scale, rotation, skew }: DisplayObject) => ({
  x,
  y,
  opacity: alpha,
  scaleX: scale.x,
  scaleY: scale.y,
  rotation: rotation / DEGREE,
  skewX: skew.x / DEGREE,
  skewY: skew.y / DEGREE,
})

/**
 * The inverse of the reading above: both must convert the same angles, or a unit at rest would
 * turn.
 */
function setPose(element: DisplayObject, pose: ReturnType<typeof poseOf>): void {
  element.position.set(pose.x, pose.y)
  element.scale.set(pose.scaleX, pose.scaleY)
  element.skew.set(pose.skewX * DEGREE, pose.skewY * DEGREE)
  element.rotation = pose.rotation * DEGREE
  element.alpha = pose.opacity
}
