import { Color, Paint } from '../colour/index.ts'
import { nonNegativeNumber, positiveNumber, z } from '../schema.ts'
import {
  drawnBlend,
  RunBackground,
  TextBackground,
  type TextBackgroundLook,
} from './text-background.ts'

const runStyleFields = {
  fill: Paint.optional(),
  fontFamily: z.union([z.string(), z.array(z.string())]).optional(),
  fontSize: positiveNumber.optional(),
  fontWeight: z
    .enum([
      'normal',
      'bold',
      'bolder',
      'lighter',
      '100',
      '200',
      '300',
      '400',
      '500',
      '600',
      '700',
      '800',
      '900',
    ])
    .optional(),
  fontStyle: z.enum(['normal', 'italic', 'oblique']).optional(),
  textDecoration: z.enum(['none', 'underline', 'line-through', 'overline']).optional(),
  letterSpacing: z.number().optional(),
  stroke: z.object({ color: Color, width: nonNegativeNumber }).optional(),
  shadow: z
    .object({
      color: Color,
      opacity: z.number(),
      angle: z.number(),
      distance: z.number(),
      blur: z.number(),
      strength: z.number(),
    })
    .optional(),
  glow: z
    .object({ color: Color, radius: positiveNumber, strength: z.number(), blend: drawnBlend })
    .optional(),
}

export const TextRunStyle = z.object({
  ...runStyleFields,
  backgrounds: z.array(RunBackground).min(1).optional(),
})
export type TextRunStyle = z.infer<typeof TextRunStyle>

export const TextStyle = z.object({
  ...runStyleFields,
  backgrounds: z
    .array(TextBackground)
    .min(1)
    .refine(
      (backgrounds) => backgrounds.filter(({ look }) => look.kind === 'box').length <= 1,
      'A style has one text box',
    )
    .optional(),
  renderScale: positiveNumber.optional(),
  align: z.enum(['left', 'center', 'right', 'justify']).optional(),
  lineHeight: z.number().optional(),
  wrap: z.object({ width: z.number() }).optional(),
  textTransform: z.enum(['none', 'uppercase', 'lowercase']).optional(),
  wordSpacing: z.number().optional(),
  verticalAnchor: z.enum(['top', 'center', 'bottom']).optional(),
})
export type TextStyle = z.infer<typeof TextStyle>

export function textBoxLook(
  style: Pick<TextStyle, 'backgrounds'> | undefined,
): Extract<TextBackgroundLook, { kind: 'box' }> | undefined {
  for (const { look } of style?.backgrounds ?? []) if (look.kind === 'box') return look
  return undefined
}
