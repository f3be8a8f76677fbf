/*
 * Describes sound on a timeline with Zod schemas that share their names with the types inferred
 * from them, so checking and typing cannot drift apart; the schema for a transition's sound builds
 * on the one for a track.
 */
import { Easing } from './keyframes/index.ts'
import {
  idText,
  positiveNumber,
  positiveTickCount,
  signedTickCount,
  tickCount,
  z,
} from './schema.ts'

/**
 * A fade of zero ticks passes; a negative or fractional one does not.
 */
export const AudioFade = z.object({ durationTicks: tickCount, easing: Easing })
export type AudioFade = z.infer<typeof AudioFade>

export const AudioTrack = z.object({
  assetId: idText,
  gain: z.number().optional(),
  muted: z.boolean().optional(),
  fadeIn: AudioFade.optional(),
  fadeOut: AudioFade.optional(),
})
export type AudioTrack = z.infer<typeof AudioTrack>

/** `offsetTicks` counts from the start of the transition. */
export const TransitionSound = AudioTrack.extend({
  offsetTicks: signedTickCount,
  durationTicks: positiveTickCount.optional(),
  contentInTicks: signedTickCount.optional(),
  speed: positiveNumber.optional(),
  preservePitch: z.boolean().optional(),
})
export type TransitionSound = z.infer<typeof TransitionSound>
