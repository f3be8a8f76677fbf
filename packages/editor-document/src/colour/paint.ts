/*
 * Defines the schemas for colours, from a CSS text or a palette slot up to linear and radial
 * gradients, and infers each type from its schema so that the two stay in step. Gradient stops
 * take the same colours as a plain paint, so they may name slots too.
 */
import { fraction, numberPair, z } from '../schema.ts'
import { isCssColor } from './css-colour.ts'

export const CssColor = z.string().refine(isCssColor, 'Expected a CSS color')

const PaletteSlot = z.object({ slot: z.int().min(1).max(7) })
export type PaletteSlot = z.infer<typeof PaletteSlot>

export const Color = z.union([CssColor, PaletteSlot])
export type Color = z.infer<typeof Color>

export const GradientStop = z.object({ offset: fraction, color: Color })
export type GradientStop = z.infer<typeof GradientStop>

export const OpacityStop = z.object({ offset: fraction, alpha: fraction })
export type OpacityStop = z.infer<typeof OpacityStop>

const gradientStops = {
  stops: z.array(GradientStop).min(1),
  opacityStops: z.array(OpacityStop).min(1).optional(),
}

export const Paint = z.union([
  Color,
  z.object({ gradient: z.literal('linear'), angle: z.number(), ...gradientStops }),
  z.object({ gradient: z.literal('radial'), focus: numberPair, ...gradientStops }),
])
export type Paint = z.infer<typeof Paint>

/**
 * Neither gradient has a slot field, so its presence is enough to tell a palette colour from a
 * gradient.
 */
export function isSolidColor(paint: Paint): paint is Color {
  return typeof paint === 'string' || 'slot' in paint
}

/** A colour given by its channels: only animations inside a project hold such colours. */
export const RgbaColor = z.object({ rgba: z.array(fraction).min(3).max(4) })
export type RgbaColor = z.infer<typeof RgbaColor>

/**
 * Parsing makes this throw on fewer than three channels or more than four.
 */
export function rgbaColor(channels: readonly number[]): RgbaColor {
  return RgbaColor.parse({ rgba: channels })
}
