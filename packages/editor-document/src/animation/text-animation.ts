/*
 * Describes animations of a text in two kinds: timed ones run in the phase windows of the item and
 * spread elements by the stagger of their split, while scheduled ones give each element a start of
 * its own. Both share the same descriptive fields and reject steps beyond their window.
 */
import { KeyframeTrack } from '../keyframes/index.ts'
import { signedTickCount, tickCount, z } from '../schema.ts'
import {
  loopFields,
  STEPS_OUTSIDE_WINDOW,
  stepsFitWindow,
  transitFields,
} from './phase-animation.ts'
import { scheduledSteps } from './pose.ts'
import { TextSplit } from './text-split.ts'

/**
 * `disabled` is either true or absent, so `false` is rejected. The tracks in `selectorAnimation`
 * cover the bounds and offset of a range.
 */
const textAnimationFields = {
  split: TextSplit,
  id: z.string().optional(),
  presetId: z.string().optional(),
  disabled: z.literal(true).optional(),
  label: z.string().optional(),
  selectorAnimation: z
    .object({
      start: KeyframeTrack.optional(),
      end: KeyframeTrack.optional(),
      offset: KeyframeTrack.optional(),
    })
    .optional(),
}

const timedFields = { ...textAnimationFields, kind: z.literal('timed') }

export const TimedTextAnimation = z
  .discriminatedUnion('phase', [
    z.object({ phase: z.literal('in'), ...transitFields, ...timedFields }),
    z.object({ phase: z.literal('out'), ...transitFields, ...timedFields }),
    z.object({ phase: z.literal('loop'), ...loopFields, ...timedFields }),
  ])
  .refine(stepsFitWindow, STEPS_OUTSIDE_WINDOW)
export type TimedTextAnimation = z.infer<typeof TimedTextAnimation>

/**
 * Signed ticks allow a start before the chosen edge: `end` with an offset of minus one second
 * begins one second before the end.
 */
const scheduleStart = {
  edge: z.enum(['start', 'end']),
  offsetTicks: signedTickCount,
  perGapTicks: signedTickCount,
}

/** When each element of a split text starts, by its index and by how many there are. */
export const TextSchedule = z.object({
  ...scheduleStart,
  eachTicks: tickCount,
  gapTriangleTicks: signedTickCount.optional(),
  indexTriangleTicks: signedTickCount.optional(),
  floor: z.object(scheduleStart).optional(),
})
export type TextSchedule = z.infer<typeof TextSchedule>

/**
 * There is no loop and no `delayTicks` here, since the schedule places each start.
 */
export const ScheduledTextAnimation = z
  .object({
    ...textAnimationFields,
    kind: z.literal('scheduled'),
    phase: z.enum(['in', 'out']),
    durationTicks: tickCount,
    steps: scheduledSteps,
    schedule: TextSchedule,
    coordinates: z.enum(['absolute', 'relative']),
  })
  .refine(stepsFitWindow, STEPS_OUTSIDE_WINDOW)
export type ScheduledTextAnimation = z.infer<typeof ScheduledTextAnimation>

/**
 * Both kinds know the phases `in` and `out`, so `phase` can't tell them apart. Their literal
 * `kind` does, and at most one member matches.
 */
export const TextAnimation = z.union([TimedTextAnimation, ScheduledTextAnimation])
export type TextAnimation = z.infer<typeof TextAnimation>
