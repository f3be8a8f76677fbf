import { BackgroundAnimation } from '../animation/index.ts'
import { Color, Paint } from '../colour/index.ts'
import { fraction, nonNegativeNumber, numberPair, positiveNumber, z } from '../schema.ts'

/** Top, right, bottom, left. */
const edges = z.tuple([z.number(), z.number(), z.number(), z.number()])
const cornerRadius = z.number().min(0).max(0.5)
const seed = z.number().optional()

export const drawnBlend = z.enum(['normal', 'screen', 'add'])

export const LookGlow = z.object({
  color: Color,
  radius: positiveNumber,
  strength: nonNegativeNumber.optional(),
  blend: drawnBlend.optional(),
})
export type LookGlow = z.infer<typeof LookGlow>

export const LookShadow = z.object({
  color: Color,
  offset: numberPair.optional(),
  blur: nonNegativeNumber.optional(),
  spread: z.number().optional(),
  opacity: fraction.optional(),
})
export type LookShadow = z.infer<typeof LookShadow>

const shadows = z.array(LookShadow).optional()
const lookStroke = { color: Color, width: positiveNumber }

const BoxLook = z.object({
  kind: z.literal('box'),
  fill: Paint.optional(),
  opacity: fraction.optional(),
  radius: nonNegativeNumber.optional(),
  padding: edges.optional(),
})

const drawnFields = {
  padding: edges.optional(),
  offset: numberPair.optional(),
  rotation: z.number().optional(),
  crop: z.object({ x: numberPair.optional(), y: numberPair.optional() }).optional(),
}

const DrawnLook = z.discriminatedUnion('kind', [
  z.object({
    kind: z.literal('shape'),
    ...drawnFields,
    shape: z.enum(['rect', 'pill', 'oval', 'circle', 'tape']),
    radius: cornerRadius.optional(),
    fill: Paint.optional(),
    opacity: fraction.optional(),
    texture: z
      .object({
        assetId: z.string(),
        scale: positiveNumber.optional(),
        fit: z.enum(['tile', 'stretch']).optional(),
        slice: edges.optional(),
      })
      .optional(),
    stroke: z
      .object({ ...lookStroke, align: z.enum(['inner', 'center', 'outer']).optional() })
      .optional(),
    glow: LookGlow.optional(),
    shadows,
    seed,
  }),
  z.object({ kind: z.literal('glow'), ...drawnFields, glow: LookGlow }),
  z.object({
    kind: z.literal('marker'),
    ...drawnFields,
    fill: Color.optional(),
    opacity: fraction.optional(),
    thickness: positiveNumber.optional(),
    wobble: nonNegativeNumber.optional(),
    tilt: z.number().optional(),
    passes: z.number().min(1).optional(),
    gaps: nonNegativeNumber.optional(),
    shadows,
    seed,
  }),
  z.object({
    kind: z.literal('sketch'),
    ...drawnFields,
    stroke: z.object(lookStroke).optional(),
    loops: z.number().min(1).optional(),
    wobble: nonNegativeNumber.optional(),
    drift: nonNegativeNumber.optional(),
    tilt: z.number().optional(),
    front: z.array(z.enum(['tl', 't', 'tr', 'r', 'br', 'b', 'bl', 'l'])).optional(),
    seed,
  }),
  z.object({
    kind: z.literal('frame'),
    ...drawnFields,
    radius: cornerRadius.optional(),
    stroke: z.object(lookStroke).optional(),
    opacity: fraction.optional(),
    corners: z.array(z.enum(['tl', 'tr', 'bl', 'br'])).optional(),
    sides: z.array(z.enum(['left', 'right', 'top', 'bottom'])).optional(),
    arm: nonNegativeNumber.optional(),
  }),
])

const backgroundFields = {
  id: z.string().optional(),
  around: z.enum(['block', 'line', 'word']),
  animation: BackgroundAnimation.optional(),
}

/** Lengths are in em of the text. */
export const TextBackground = z.object({
  ...backgroundFields,
  look: z.discriminatedUnion('kind', [BoxLook, DrawnLook]),
})
export type TextBackground = z.infer<typeof TextBackground>
export type TextBackgroundLook = TextBackground['look']

/** A run cannot have a box: it belongs to the whole text. */
export const RunBackground = z.object({ ...backgroundFields, look: DrawnLook })
export type RunBackground = z.infer<typeof RunBackground>
