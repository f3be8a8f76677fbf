import { Color, TEXT_GRADIENT, type TextStyle } from '../../../scene-graph/index.ts'
import { clampRange, type Point, radialPaint } from '../../backgrounds/index.ts'
import { applyFont } from '../metrics/em-extents.ts'
import { lineMeasureOf, measureText, type TextMeasure } from '../metrics/text-metrics.ts'
import { TRANSPARENT_PAINT } from '../style/fill-tint.ts'
import { gradientOffsetsOf, isGradientFill } from '../style/gradient-projection.ts'
import { fontSizeOf, type RichTextStyle } from '../style/rich-text-style.ts'

/**
 * Paints one line in the middle of a fresh canvas. A canvas has whole pixels and a glyph has not:
 * centring it keeps the rounding out of the spacing of centred pieces.
 */
export function paintText(
  context: CanvasRenderingContext2D,
  text: string,
  style: RichTextStyle,
  resolution: number,
): void {
  if (text === '') return
  const measure = measureText(text, style)
  const { width, height } = context.canvas
  context.scale(resolution, resolution)
  context.translate(
    (width / resolution - measure.width) / 2,
    (height / resolution - measure.height) / 2,
  )
  applyFont(context, style, fontSizeOf(style), style.letterSpacing)
  context.lineWidth = style.strokeThickness
  context.lineJoin = style.lineJoin
  context.miterLimit = style.miterLimit
  context.textBaseline = style.textBaseline

  const pen = { x: style.strokeThickness / 2, y: measure.baseline }
  if (style.dropShadow) paintShadow(context, text, pen, style, resolution)
  if (style.strokeThickness > 0 && style.stroke !== TRANSPARENT_PAINT) {
    context.strokeStyle = style.stroke as string
    context.strokeText(text, pen.x, pen.y)
  }
  context.fillStyle = fillPaintOf(context, style, measure)
  context.fillText(text, pen.x, pen.y)
}

/** An opaque glyph above the canvas casts the shadow, so an invisible glyph has one too. */
function paintShadow(
  context: CanvasRenderingContext2D,
  text: string,
  pen: Point,
  style: TextStyle,
  resolution: number,
): void {
  const colour = new Color(style.dropShadowColor)
  const alpha = colour.alpha * style.dropShadowAlpha
  if (alpha <= 0) return
  const lift = context.canvas.height
  const distance = style.dropShadowDistance * resolution
  context.save()
  context.shadowColor = colour.toHex()
  context.shadowBlur = style.dropShadowBlur * resolution
  context.shadowOffsetX = Math.cos(style.dropShadowAngle) * distance
  context.shadowOffsetY = Math.sin(style.dropShadowAngle) * distance + lift
  if (style.strokeThickness > 0) context.strokeText(text, pen.x, pen.y - lift / resolution)
  context.fillText(text, pen.x, pen.y - lift / resolution)
  if (alpha < 1) {
    // Faded as a whole: the shadows of stroke and fill would be darker where they overlap.
    context.resetTransform()
    context.shadowColor = TRANSPARENT_PAINT
    context.globalCompositeOperation = 'destination-in'
    context.globalAlpha = alpha
    context.fillRect(0, 0, context.canvas.width, context.canvas.height)
  }
  context.restore()
}

/** A gradient spans the piece's metric box, so that the shares of neighbours meet. */
function fillPaintOf(
  context: CanvasRenderingContext2D,
  style: RichTextStyle,
  measure: TextMeasure,
): string | CanvasGradient {
  const { fill } = style
  if (!isGradientFill(fill)) return (Array.isArray(fill) ? fill[0] : fill) as string
  const { metricHeight: height } = lineMeasureOf(style)
  const shadow = style.dropShadow ? style.dropShadowDistance : 0
  const [x, y] = [style.strokeThickness / 2, (measure.height - shadow - height) / 2]
  const width = measure.maxLineWidth
  const isVertical = style.fillGradientType === TEXT_GRADIENT.LINEAR_VERTICAL
  const gradient =
    style.fillGradientShape === 'radial'
      ? radialPaint(context, { x, y, width, height }, style.fillGradientFocus)
      : context.createLinearGradient(
          isVertical ? 0 : x,
          isVertical ? y : 0,
          isVertical ? 0 : x + width,
          isVertical ? y + height : 0,
        )
  gradientOffsetsOf(fill, style.fillGradientStops).forEach((offset, index) => {
    gradient.addColorStop(clampRange(offset, 0, 1), fill[index]!)
  })
  return gradient
}
