import { Paint } from '../colour/index.ts'
import { fraction, idText, nonNegativeNumber, positiveNumber, z } from '../schema.ts'

/** A box in output pixels, given by its centre; the rotation is in radians, clockwise. */
export const Transform = z.object({
  x: z.number(),
  y: z.number(),
  width: nonNegativeNumber,
  height: nonNegativeNumber,
  rotation: z.number().optional(),
  reflectX: z.boolean().optional(),
  reflectY: z.boolean().optional(),
})
export type Transform = z.infer<typeof Transform>

/** The fractions of the source that are cut away from each side. */
export const Crop = z
  .object({ left: fraction, top: fraction, right: fraction, bottom: fraction })
  .refine(
    ({ left, top, right, bottom }) => left + right < 1 && top + bottom < 1,
    'Crop must leave a visible source rectangle',
  )
export type Crop = z.infer<typeof Crop>

/** Magnifies the cropped source about a centre given as fractions of it. */
export const Zoom = z.object({
  factor: z.number().min(1),
  centerX: z.number().optional(),
  centerY: z.number().optional(),
})
export type Zoom = z.infer<typeof Zoom>

/** Top left, top right, bottom right, bottom left, as fractions of the short side. */
export const CornerRadii = z.tuple([fraction, fraction, fraction, fraction])
export type CornerRadii = z.infer<typeof CornerRadii>

export const ClipStroke = z.object({
  width: nonNegativeNumber,
  paint: Paint,
  style: z.enum(['solid', 'long_dash', 'dash', 'dot']),
})
export type ClipStroke = z.infer<typeof ClipStroke>

const aspectRatio = positiveNumber.optional()

export const ClipMask = z.discriminatedUnion('shape', [
  z.object({
    shape: z.enum([
      'circle',
      'ellipse',
      'hexagon',
      'triangle',
      'diamond',
      'heart',
      'pentagon',
      'octagon',
      'cross',
      'arrow',
      'arrowLeft',
      'arrowDown',
      'arrowUp',
      'chevron',
      'cloud',
      'flower',
      'burst',
      'shield',
      'badge',
      'drop',
      'crescent',
      'speechBubble',
      'cloud2',
      'cloud3',
      'flower2',
      'flower3',
      'arrowCurved',
      'arrowDouble',
      'arrowThin',
      'plus',
      'ribbon',
      'explosion',
      'wave',
    ]),
    aspectRatio,
  }),
  z.object({
    shape: z.literal('star'),
    points: z.int().min(3),
    innerRadius: fraction,
    aspectRatio,
  }),
  z.object({ shape: z.literal('glyph'), char: idText, aspectRatio }),
])
export type ClipMask = z.infer<typeof ClipMask>

/** Shows the clip's source once more, framed on its own. */
export const LayoutCell = z.object({
  transform: Transform,
  crop: Crop.optional(),
  zoom: Zoom.optional(),
  cornerRadius: CornerRadii.optional(),
  stroke: ClipStroke.optional(),
})
export type LayoutCell = z.infer<typeof LayoutCell>

export const ClipLayout = z.object({ cells: z.array(LayoutCell), presetId: idText.optional() })
export type ClipLayout = z.infer<typeof ClipLayout>

const adjustment = z.number().min(-1).max(1)

export const ColorAdjustments = z.object({
  exposure: adjustment,
  temperature: adjustment,
  tint: adjustment,
  contrast: adjustment,
  saturation: adjustment,
  blackPoint: z.number().min(0).max(0.2),
  whitePoint: z.number().min(0.8).max(1),
})
export type ColorAdjustments = z.infer<typeof ColorAdjustments>

/** A colour look-up table kept as an image. */
export const Lut = z.object({ assetId: idText, intensity: z.number() })
export type Lut = z.infer<typeof Lut>
