/*
 * Describes one change to a Lottie animation: its kind tells whether a text, a fill, a stroke or a
 * stroke width is replaced, and thereby which value must come with it.
 */
import { Color, OpacityStop, RgbaColor } from './colour/index.ts'
import { fraction, idText, nonNegativeNumber, z } from './schema.ts'

export const LottieColor = z.union([Color, RgbaColor])
export type LottieColor = z.infer<typeof LottieColor>

/** New stops for a gradient whose geometry the animation keeps, or one colour. */
export const LottiePaint = z.union([
  LottieColor,
  z.object({
    stops: z.array(z.object({ offset: fraction, color: LottieColor })).min(1),
    opacityStops: z.array(OpacityStop).min(1).optional(),
  }),
])
export type LottiePaint = z.infer<typeof LottiePaint>

/**
 * Spread into each kind, so that they name their target alike. The optional flag is either true or
 * absent; false is refused.
 */
const target = { path: idText, optionalTarget: z.literal(true).optional() }

export const LottieOverride = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('text'), ...target, value: z.string() }),
  z.object({ kind: z.literal('fill'), ...target, paint: LottiePaint }),
  z.object({ kind: z.literal('stroke'), ...target, paint: LottiePaint }),
  z.object({ kind: z.literal('strokeWidth'), ...target, value: nonNegativeNumber }),
])
export type LottieOverride = z.infer<typeof LottieOverride>
