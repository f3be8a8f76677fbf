import type { Graphics } from '../../scene-graph/index.ts'
import type { Rectangle } from '../gl/textures.ts'

/** The part of the scene that a target covers, in scene units. */
export type ReplayFrame = Rectangle & {
  /** The target is a raster, drawn through the multisampled frame: its rows are turned over. */
  root?: boolean
  /** Added to every point of the scene first. */
  translate?: readonly [number, number]
}

const NEGLIGIBLE = 0.0001

const isAxisAligned = ({ worldTransform: { a, b, c, d } }: Graphics): boolean =>
  Math.max(Math.abs(b), Math.abs(c)) <= NEGLIGIBLE ||
  Math.max(Math.abs(a), Math.abs(d)) <= NEGLIGIBLE

const overlapOf = (a: Rectangle, b: Rectangle): Rectangle => {
  const x = Math.max(a.x, b.x)
  const y = Math.max(a.y, b.y)
  const width = Math.max(0, Math.min(a.x + a.width, b.x + b.width) - x)
  const height = Math.max(0, Math.min(a.y + a.height, b.y + b.height) - y)
  return { x, y, width, height }
}

/** The pixels, counted from the top, that a mask leaves; nothing when it needs the stencil. */
export const maskScissor = (
  mask: Graphics,
  frame: ReplayFrame,
  resolution: number,
  inherited: Rectangle | undefined,
): Rectangle | undefined => {
  if (!mask.isFastRect() || !isAxisAligned(mask)) return undefined
  const { x, y, width, height } = mask.getBounds(true)
  const [dx, dy] = frame.translate ?? [0, 0]
  const shown = overlapOf(
    { x: x + dx - frame.x, y: y + dy - frame.y, width, height },
    { x: 0, y: 0, width: frame.width, height: frame.height },
  )
  const pixels = {
    x: Math.round(shown.x * resolution),
    y: Math.round(shown.y * resolution),
    width: Math.round(shown.width * resolution),
    height: Math.round(shown.height * resolution),
  }
  if (pixels.width === 0 || pixels.height === 0) return undefined
  return inherited ? overlapOf(pixels, inherited) : pixels
}
