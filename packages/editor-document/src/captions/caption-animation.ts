/*
 * Describes how captions animate, either coming in by word or line or looping on the clock of a
 * span or line. Steps are shared with text animations and must lie within the duration, or within
 * half the period of a mirrored loop. There is no out phase and no delay.
 */
import { animationSteps, stepsFitWindow, TextSplit } from '../animation/index.ts'
import { positiveNumber, positiveTickCount, tickCount, z } from '../schema.ts'

export const CaptionAnimation = z
  .discriminatedUnion('phase', [
    z.object({
      phase: z.literal('in'),
      trigger: z.enum(['word', 'line']),
      split: TextSplit,
      durationTicks: tickCount,
      steps: animationSteps,
      presetId: z.string().optional(),
      // The layout keeps this much room around the words for what the animation reaches.
      room: z.object({ scale: positiveNumber, rotation: z.number() }).optional(),
    }),
    z.object({
      phase: z.literal('loop'),
      split: TextSplit,
      periodTicks: positiveTickCount,
      mirror: z.boolean(),
      steps: animationSteps,
      clock: z.enum(['span', 'line']),
      presetId: z.string().optional(),
    }),
  ])
  .refine(stepsFitWindow, 'Caption steps must lie inside the animation window')
export type CaptionAnimation = z.infer<typeof CaptionAnimation>
