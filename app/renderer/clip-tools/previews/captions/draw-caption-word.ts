/*
 * Draws one caption word in layers: background box, stroke, then fill. Box, fill and spacing
 * follow the word's merged style, but stroke and shadow come from the record's base style. All
 * context changes are undone at the end, so the words do not affect each other.
 */
import { drawSpacedText } from '../canvas-text.ts'
import { waveOffset } from './caption-motion.ts'
import {
  boxInsetsOf,
  type CaptionStylePart,
  type CaptionStyleRecord,
  dropShadowOf,
} from './caption-style-record.ts'

/**
 * `font`, `size` and `width` already include the scale; the lengths inside `style` do not.
 */
export type WordBox = {
  text: string
  start: number
  style: CaptionStylePart
  font: string
  size: number
  width: number
  isActive: boolean
  isHidden: boolean
}

/**
 * `elapsed` and `period` share one unit of time; the other fields are in the context's drawing
 * units.
 */
export type Wave = {
  elapsed: number
  period: number
  amplitude: number
  length: number
  originX: number
}

/** `x` is the word's left edge, `y` its middle. */
export function drawCaptionWord(
  context: CanvasRenderingContext2D,
  box: WordBox,
  x: number,
  y: number,
  { scale = 1, baseStyle = {} }: CaptionStyleRecord,
  wave: Wave | null,
): void {
  const { text, style, size } = box
  const { strokeThickness = 0 } = baseStyle
  // Left undefined without a wave, so that unspaced text can still be drawn in one piece.
  const lift = wave ? (letterX: number) => liftAt(letterX, wave) : undefined
  const spacing = style.letterSpacing ?? 0
  context.save()
  if (style.backgroundColor) {
    // Half of the stroke lies outside the letters, so the active word's box grows by that much.
    const [top, right, bottom, left] = boxInsetsOf(style, box.isActive ? strokeThickness / 2 : 0)
    context.fillStyle = style.backgroundColor
    context.beginPath()
    // With y 100, size 60, a top inset of 10 and scale 1, the box starts at 60. The radius is kept
    // from going negative because `roundRect` throws on that.
    context.roundRect(
      x - left * scale,
      y - size / 2 - top * scale,
      box.width + (left + right) * scale,
      size + (top + bottom) * scale,
      Math.max(0, (style.borderRadius ?? 0) * scale),
    )
    context.fill()
  }
  context.font = box.font
  context.textAlign = 'left'
  context.textBaseline = 'middle'
  // Set after the box is filled, so the background casts no shadow.
  castShadow(context, baseStyle, scale)
  if (strokeThickness > 0) {
    context.lineWidth = strokeThickness * scale
    context.lineJoin = 'round'
    context.strokeStyle = baseStyle.stroke || '#000000'
    drawSpacedText(context, text, x, y, spacing, size, 'stroke', lift)
    // The stroke has cast the shadow by now; the fill would cast another on top of it. Without a
    // stroke the fill casts it.
    context.shadowColor = 'transparent'
  }
  context.fillStyle = style.fill || '#ffffff'
  drawSpacedText(context, text, x, y, spacing, size, 'fill', lift)
  context.restore()
}

/**
 * The phase grows by one per wave length, so letters further right follow later.
 */
const liftAt = (x: number, { elapsed, period, amplitude, length, originX }: Wave) =>
  waveOffset(elapsed, (x - originX) / Math.max(1, length), period, amplitude)

function castShadow(context: CanvasRenderingContext2D, style: CaptionStylePart, scale: number) {
  const shadow = dropShadowOf(style)
  if (!shadow) return
  // A canvas does not transform its shadows, so they would be four times too large on a thumbnail.
  const pixels = scale * context.getTransform().a
  // The zoom is read from the current transform, so pops and the shrinking of a wide line change
  // the shadow along with its word.
  context.shadowOffsetX = shadow.x * pixels
  context.shadowOffsetY = shadow.y * pixels
  context.shadowBlur = shadow.blur * pixels
  context.shadowColor = shadow.color
}
