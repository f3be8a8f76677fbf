import type { Size } from '../gl/textures.ts'
import type { DrawQuadOptions } from './quad-options.ts'

const AXES = [
  ['width', 'x'],
  ['height', 'y'],
] as const

/**
 * Whether each pixel of the output shows exactly one of the source. Linear sampling finds the same
 * there, and in software takes a third longer.
 */
export const isPixelForPixel = (source: Size, output: Size, options: DrawQuadOptions): boolean => {
  const { units = 1, rotation, skewX, skewY, sceneQuad, viewport, sourceWindow } = options
  if (rotation || skewX || skewY || sceneQuad || viewport) return false
  return AXES.every(([side, position]) => {
    const length = (options[side] ?? output[side] / units) * units
    const centre = (options[position] ?? output[side] / units / 2) * units
    const first = (sourceWindow?.[position] ?? 0) * source[side]
    return (
      length === (sourceWindow?.[side] ?? 1) * source[side] &&
      Number.isInteger(centre - length / 2) &&
      Number.isInteger(first)
    )
  })
}
