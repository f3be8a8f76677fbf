import { gradientStops } from '../../../compositor/index.ts'
import { type Graphics, Matrix } from '../../../scene-graph/index.ts'
import type { BackgroundGradient, Pair } from '../background-layer.ts'
import { clampRange } from '../clamp-range.ts'
import type { Rect } from '../geometry/rectangles.ts'
import type { CanvasTextureCache } from './canvas-texture-cache.ts'

const MAX_GRADIENT_SIDE = 512

export function backgroundFillId(prefix: string, rect: Rect): string {
  return `${prefix}:${Math.round(rect.width)}x${Math.round(rect.height)}`
}

export function beginBackgroundFill(
  graphics: Graphics,
  { color, gradient }: { color?: string | number; gradient?: BackgroundGradient | null },
  rect: Rect,
  cache: CanvasTextureCache,
  id: string,
): void {
  if (gradient?.stops.length) fillGradient(graphics, cache, id, gradient, rect)
  else graphics.beginFill(color ?? '#000000')
}

function fillGradient(
  graphics: Graphics,
  cache: CanvasTextureCache,
  id: string,
  gradient: BackgroundGradient,
  rect: Rect,
): void {
  const size = gradientCanvasSize(rect)
  // The look is part of the id, since two boxes of one size may show different gradients at once.
  const { texture, canvas } = cache.get(`${id}:${JSON.stringify(gradient)}`, JSON.stringify(size), {
    ...size,
    paint: (context, width, height) => paintGradient(context, width, height, gradient),
  })
  const matrix = new Matrix()
    .scale(rect.width / canvas.width, rect.height / canvas.height)
    .translate(rect.x, rect.y)
  graphics.beginTextureFill({ texture, matrix })
}

/**
 * Both sides shrink alike, so that angles and circles stay true. Boxes whose fill ids round to one
 * size must have one canvas size too, or the later would take away the canvas of the earlier.
 */
function gradientCanvasSize(rect: Rect) {
  const [width, height] = [Math.round(rect.width), Math.round(rect.height)]
  const scale = Math.min(1, MAX_GRADIENT_SIDE / Math.max(width, height))
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

function paintGradient(
  context: CanvasRenderingContext2D,
  width: number,
  height: number,
  gradient: BackgroundGradient,
): void {
  const paint =
    gradient.shape === 'radial'
      ? radialPaint(context, { x: 0, y: 0, width, height }, gradient.focus)
      : linearPaint(context, width, height, gradient)
  for (const { offset, color } of paintedStopsOf(gradient)) {
    paint.addColorStop(clampRange(offset, 0, 1), color)
  }
  context.fillStyle = paint
  context.fillRect(0, 0, width, height)
}

function linearPaint(
  context: CanvasRenderingContext2D,
  width: number,
  height: number,
  { angle }: BackgroundGradient,
) {
  const [sin, cos] = [Math.sin((angle * Math.PI) / 180), -Math.cos((angle * Math.PI) / 180)]
  const half = (Math.abs(width * sin) + Math.abs(height * cos)) / 2
  const [x, y] = [width / 2, height / 2]
  return context.createLinearGradient(
    x - sin * half,
    y - cos * half,
    x + sin * half,
    y + cos * half,
  )
}

/** Reaches from the focus, given in fractions of the box, to the farthest corner. */
export function radialPaint(
  context: CanvasRenderingContext2D,
  box: Rect,
  [focusX, focusY]: Pair = [0.5, 0.5],
): CanvasGradient {
  const [x, y] = [focusX * box.width, focusY * box.height]
  const farthestCorner = Math.hypot(Math.max(x, box.width - x), Math.max(y, box.height - y))
  return context.createRadialGradient(box.x + x, box.y + y, 0, box.x + x, box.y + y, farthestCorner)
}

/** A canvas has one list of stops, so colour and opacity are merged at the offsets of both. */
function paintedStopsOf(gradient: BackgroundGradient): BackgroundGradient['stops'] {
  if (!gradient.opacityStops?.length) {
    return gradient.stops.toSorted((a, b) => a.offset - b.offset)
  }
  return gradientStops(gradient).map(({ offset, colour: [red, green, blue, alpha] }) => ({
    offset,
    color: `rgba(${red * 255},${green * 255},${blue * 255},${alpha})`,
  }))
}
