/*
 * Reads caption style data of unknown shape into a typed record, and derives box insets and
 * shadows from its parts. Each field passes through `lenient`, so any of them may be missing and
 * readers bring their own defaults. The derived lengths are unscaled design pixels, which page
 * styles and canvas drawing each convert in their own way.
 */
import { z } from 'zod'

/** A field of the wrong kind counts as absent: one odd value must not cost a style its preview. */
const lenient = <Schema extends z.ZodType>(schema: Schema) => schema.optional().catch(undefined)

const number = lenient(z.number())
const text = lenient(z.string())

const stylePartSchema = z.object({
  fontFamily: text,
  fontWeight: lenient(z.union([z.number(), z.string()])),
  fontStyle: text,
  fontSize: number,
  textTransform: text,
  lineHeight: number,
  letterSpacing: number,
  wordSpacing: number,
  fill: text,
  stroke: text,
  strokeThickness: number,
  dropShadow: lenient(z.boolean()),
  dropShadowAngle: number,
  dropShadowDistance: number,
  dropShadowBlur: number,
  dropShadowColor: text,
  dropShadowAlpha: number,
  backgroundColor: text,
  padding: number,
  boxPadding: lenient(z.array(z.number())),
  borderRadius: number,
})

/**
 * A part that is no object is dropped whole, while an odd field inside a part costs only that
 * field.
 */
const recordSchema = z.object({
  scale: number,
  baseStyle: lenient(stylePartSchema),
  activeLineStyle: lenient(stylePartSchema),
  activeWordStyle: lenient(stylePartSchema),
  maxLines: number,
  maxWordsPerLine: number,
  maxSilentDuration: number,
  wordAnimation: text,
  lineAnimation: text,
  wordAnimationDuration: number,
  lineAnimationDuration: number,
  loopAnimation: text,
  loopAnimationDuration: number,
  loopAnimationAmplitude: number,
})

/** Lengths are pixels of a frame this wide. */
export const CAPTION_DESIGN_WIDTH = 1080

export type CaptionStylePart = z.infer<typeof stylePartSchema>
export type CaptionStyleRecord = z.infer<typeof recordSchema>

export function captionStyleRecordOf(data: unknown): CaptionStyleRecord | null {
  // Data that is no object gives null instead of throwing; an empty object is a valid record.
  return recordSchema.safeParse(data).data ?? null
}

/**
 * In radians, clockwise from the right as y grows downwards: with the default distance of 5 the
 * shadow falls about 4.3 to the right and 2.5 down.
 */
const SHADOW_DEFAULT_ANGLE = Math.PI / 6
const SHADOW_DEFAULT_DISTANCE = 5

export function dropShadowOf(style: CaptionStylePart) {
  // A blur or distance other than zero brings a shadow even where `dropShadow` is false or
  // missing.
  if (!style.dropShadow && !style.dropShadowBlur && !style.dropShadowDistance) return null
  const angle = style.dropShadowAngle ?? SHADOW_DEFAULT_ANGLE
  const distance = style.dropShadowDistance ?? SHADOW_DEFAULT_DISTANCE
  return {
    x: Math.cos(angle) * distance,
    y: Math.sin(angle) * distance,
    blur: style.dropShadowBlur ?? 0,
    color: colorWithAlpha(style.dropShadowColor || '#000000', style.dropShadowAlpha),
  }
}

/** Top, right, bottom and left. */
export function boxInsetsOf({ boxPadding = [], padding = 0 }: CaptionStylePart, extra: number) {
  // The common padding adds to each side's own, and sides not listed count as zero: [10, 20] with
  // padding 5 and no extra gives 15, 25, 5, 5.
  const side = (index: number) => (boxPadding[index] ?? 0) + padding + extra
  return [side(0), side(1), side(2), side(3)] as const
}

function colorWithAlpha(color: string, alpha: number | undefined): string {
  // Only a six-digit hex colour can take two more digits for alpha; others stay as they are. An
  // alpha of 0.5 rounds to 128, or '80', and small values are padded so that 5 becomes '05'.
  if (alpha === undefined || !/^#[\da-f]{6}$/i.test(color)) return color
  return (
    color +
    Math.round(alpha * 255)
      .toString(16)
      .padStart(2, '0')
  )
}
