/*
 * Schemas for what is drawn behind the timeline or a clip, told apart by their kind and built from
 * one shared list of variants.
 */
import { Paint, Palette } from '../colour/index.ts'
import { LottieOverride } from '../lottie-override.ts'
import { idText, nonNegativeNumber, positiveNumber, signedTickCount, z } from '../schema.ts'

/**
 * The const assertion keeps this a tuple, so that both unions infer each variant exactly; a
 * variant added here is accepted in both.
 */
const sharedBackdrops = [
  z.object({ kind: z.literal('paint'), paint: Paint }),
  z.object({ kind: z.literal('media'), assetId: idText }),
  z.object({
    kind: z.literal('lottie'),
    assetId: idText,
    overrides: z.array(LottieOverride).optional(),
    palette: Palette.optional(),
    speed: positiveNumber.optional(),
    contentInTicks: signedTickCount.optional(),
  }),
] as const

/**
 * A blurredSelf backdrop fails to parse here.
 */
export const TimelineBackdrop = z.discriminatedUnion('kind', sharedBackdrops)
export type TimelineBackdrop = z.infer<typeof TimelineBackdrop>

/** What fills the scene behind a clip; only a clip can show a blurred copy of itself. */
export const Backdrop = z.discriminatedUnion('kind', [
  ...sharedBackdrops,
  z.object({ kind: z.literal('blurredSelf'), radius: nonNegativeNumber }),
])
export type Backdrop = z.infer<typeof Backdrop>
