import { clamp, MIN_OVERLAY_FRACTION, type PixelRect, pixelRect, type Size } from './rects.ts'

const CORNERS = ['nw', 'ne', 'sw', 'se'] as const
const CORNER_REACH_PX = 18

export type Grip = (typeof CORNERS)[number] | 'body'

export type Point = { x: number; y: number }

export function gripAt({ xPx, yPx, wPx, hPx }: PixelRect, { x, y }: Point): Grip | undefined {
  const corner = CORNERS.find(([vertical, horizontal]) => {
    const cornerX = horizontal === 'w' ? xPx : xPx + wPx
    const cornerY = vertical === 'n' ? yPx : yPx + hPx
    return Math.hypot(x - cornerX, y - cornerY) <= CORNER_REACH_PX
  })
  const isInside = x >= xPx && x <= xPx + wPx && y >= yPx && y <= yPx + hPx
  return corner ?? (isInside ? 'body' : undefined)
}

/** Stays inside the canvas; a corner keeps the shape and leaves the opposite corner where it is. */
export function draggedRect(start: PixelRect, grip: Grip, travel: Point, canvas: Size): PixelRect {
  const { xPx, yPx, wPx, hPx } = start
  if (grip === 'body') {
    const x = clamp(xPx + travel.x, 0, canvas.width - wPx)
    return pixelRect(x, clamp(yPx + travel.y, 0, canvas.height - hPx), wPx, hPx)
  }
  const [isTop, isLeft] = [grip.startsWith('n'), grip.endsWith('w')]
  const [right, bottom] = [xPx + wPx, yPx + hPx]
  const width = Math.min(
    Math.max(MIN_OVERLAY_FRACTION * canvas.width, isLeft ? wPx - travel.x : wPx + travel.x),
    isLeft ? right : canvas.width - xPx,
    ((isTop ? bottom : canvas.height - yPx) * wPx) / hPx,
  )
  const height = (width * hPx) / wPx
  return pixelRect(isLeft ? right - width : xPx, isTop ? bottom - height : yPx, width, height)
}
