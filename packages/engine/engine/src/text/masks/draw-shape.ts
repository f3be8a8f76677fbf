import type { Graphics } from '../../scene-graph/index.ts'
import { SHAPE_PATHS, type ShapeName } from './shape-paths.ts'

export type ShapeDrawOptions = {
  shapeType: string
  width: number
  height: number
  color: number
  borderWidth?: number
  borderColor?: number
  borderAlpha?: number
  /** Of the speech bubble. */
  cornerRadius?: number
  starPoints?: number
  /** A fraction of the outer radius. */
  starInnerRadius?: number
  skipFill?: boolean
}

/** Draws a shape around (0, 0); a name that is not known gives the circle. */
export function drawShapePath(graphics: Graphics, options: ShapeDrawOptions): void {
  const { shapeType, borderWidth = 0, borderColor = 0, borderAlpha = 1 } = options
  const { cornerRadius = 16, starPoints = 5, starInnerRadius = 0.5 } = options
  const [hw, hh] = [options.width / 2, options.height / 2]
  const shape = Object.hasOwn(SHAPE_PATHS, shapeType) ? (shapeType as ShapeName) : 'circle'

  if (borderWidth > 0) graphics.lineStyle(borderWidth, borderColor, borderAlpha)
  if (!options.skipFill) graphics.beginFill(options.color)
  SHAPE_PATHS[shape](graphics, {
    hw,
    hh,
    r: Math.min(hw, hh),
    cornerRadius,
    starPoints,
    starInnerRadius,
  })
  if (!options.skipFill) graphics.endFill()
}
