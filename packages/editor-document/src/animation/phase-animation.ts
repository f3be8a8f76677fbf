/*
 * Describes when a phase runs and which steps it passes through, for in, out and loop phases and
 * for text backgrounds. The field groups are spread into other schemas too, and each schema built
 * from them applies `stepsFitWindow` as a refinement, because the limit for a step depends on a
 * sibling field.
 */
import { positiveTickCount, tickCount, z } from '../schema.ts'
import type { Tick } from '../time.ts'
import { animationSteps, backgroundSteps } from './pose.ts'

type TimedSteps = { steps: readonly { atTicks: Tick }[] } & (
  | { durationTicks: Tick }
  | { periodTicks: Tick; mirror: boolean }
)

/** Whether every step is reached: a mirrored loop turns back after half its period. */
export function stepsFitWindow(phase: TimedSteps): boolean {
  // A delay is not part of the window. With a period of 100 a mirrored loop accepts steps up to
  // 50, that tick included.
  const window =
    'durationTicks' in phase ? phase.durationTicks : phase.periodTicks / (phase.mirror ? 2 : 1)
  return phase.steps.every((step) => step.atTicks <= window)
}

export const STEPS_OUTSIDE_WINDOW = 'Steps must lie inside the animation window'

/**
 * A duration of 0 is allowed and counts as finished at once in `transitProgress`; a loop needs a
 * positive period.
 */
export const transitFields = {
  durationTicks: tickCount,
  delayTicks: tickCount.optional(),
  steps: animationSteps,
}

export const loopFields = {
  periodTicks: positiveTickCount,
  delayTicks: tickCount.optional(),
  mirror: z.boolean(),
  steps: animationSteps,
}

export const PhaseAnimation = z
  .discriminatedUnion('phase', [
    z.object({ phase: z.literal('in'), ...transitFields }),
    z.object({ phase: z.literal('out'), ...transitFields }),
    z.object({ phase: z.literal('loop'), ...loopFields }),
  ])
  .refine(stepsFitWindow, STEPS_OUTSIDE_WINDOW)
export type PhaseAnimation = z.infer<typeof PhaseAnimation>

/**
 * `steps` must follow the spread to replace the text steps with those limited to background poses.
 */
const backgroundTransit = z
  .object({ ...transitFields, steps: backgroundSteps })
  .refine(stepsFitWindow, STEPS_OUTSIDE_WINDOW)

const backgroundLoop = z
  .object({ ...loopFields, steps: backgroundSteps })
  .refine(stepsFitWindow, STEPS_OUTSIDE_WINDOW)

/** How the background of a text comes, stays and goes. */
export const BackgroundAnimation = z
  .object({
    in: backgroundTransit.optional(),
    out: backgroundTransit.optional(),
    loop: backgroundLoop.optional(),
  })
  .refine(
    (phases) => phases.in || phases.out || phases.loop,
    'A background animation needs a phase',
  )
export type BackgroundAnimation = z.infer<typeof BackgroundAnimation>
