/*
 * Defines what a step can animate and the lists of steps that the phases are built from. Each list
 * holds at least one step in strictly rising time; the lists differ in the pose they accept, with
 * fewer properties for backgrounds and an additional pose per index for scheduled texts.
 */
import { CssColor } from '../colour/index.ts'
import { Easing } from '../keyframes/index.ts'
import { nonNegativeNumber, tickCount, z } from '../schema.ts'

const optionalNumber = z.number().optional()

/**
 * `charRange` doesn't count as a property of its own, so a pose with nothing else is rejected,
 * whereas `x: 0` passes.
 */
function animatesAProperty(pose: Record<string, unknown>): boolean {
  return Object.entries(pose).some(([key, value]) => key !== 'charRange' && value !== undefined)
}

const NOTHING_ANIMATED = 'Pose must animate a property'

const boxFields = {
  opacity: optionalNumber,
  x: optionalNumber,
  y: optionalNumber,
  scaleX: optionalNumber,
  scaleY: optionalNumber,
  rotation: optionalNumber,
}

/** Offsets in pixels, angles in degrees. */
export const Pose = z
  .object({
    ...boxFields,
    skewX: optionalNumber,
    skewY: optionalNumber,
    blur: nonNegativeNumber.optional(),
    tracking: optionalNumber,
    leading: optionalNumber,
    fillColor: CssColor.optional(),
    charOffset: optionalNumber,
    charValue: optionalNumber,
    charRange: z.enum(['preserve', 'full']).optional(),
  })
  .refine(animatesAProperty, NOTHING_ANIMATED)
export type Pose = z.infer<typeof Pose>

export const BackgroundPose = z.object(boxFields).refine(animatesAProperty, NOTHING_ANIMATED)
export type BackgroundPose = z.infer<typeof BackgroundPose>

const ASCENDING = 'Steps must be strictly ascending'

/**
 * The first step has no predecessor to compare with. Equal times fail too, so 0, 5, 5 is rejected
 * and no two steps share a tick.
 */
function isAscending(steps: readonly { atTicks: number }[]): boolean {
  return steps.every((step, index) => index === 0 || steps[index - 1]!.atTicks < step.atTicks)
}

/** `atTicks` counts from the start of the phase. */
export const AnimationStep = z.object({ atTicks: tickCount, pose: Pose, easing: Easing })
export type AnimationStep = z.infer<typeof AnimationStep>

export const animationSteps = z.array(AnimationStep).min(1).refine(isAscending, ASCENDING)

export const backgroundSteps = z
  .array(AnimationStep.extend({ pose: BackgroundPose }))
  .min(1)
  .refine(isAscending, ASCENDING)

/**
 * `indexPose` is added once per index: y 100 with an index pose of y 10 starts element 1 at 110.
 */
export const scheduledSteps = z
  .array(AnimationStep.extend({ indexPose: Pose.optional() }))
  .min(1)
  .refine(isAscending, ASCENDING)
