import type { Pose } from '@kavrix/editor-document'

import {
  type Compositor,
  type CompositorTexture,
  maxTextureSizeOf,
  type Size,
} from '../../compositor/index.ts'
import { TextPiece, textTrace } from '../rich-text/index.ts'
import { collectPieces } from './collect-pieces.ts'
import { drawPieces } from './draw-pieces.ts'
import { measureLayoutBytes, passOf } from './layout-cache.ts'
import { boxOf, widened } from './raster-pieces.ts'
import { forEachNode, type TextBounds, type TextLayout } from './text-layout.ts'

export type TextRasterPlan = {
  width: number
  height: number
  /** The layout must stay as it is until this has run. */
  render: (target: CompositorTexture) => void
  layoutBounds: TextBounds
  /** The part of the layout that the raster covers. */
  renderedBounds: TextBounds
}

const MAX_RASTER_PIXELS = 4096 * 4096
const MARGIN = 4
const MARGIN_PER_BLUR = 4

export function blurMarginOf(animations: readonly { steps: readonly { pose: Pose }[] }[]): number {
  const blurs = animations.flatMap(({ steps }) => steps.map(({ pose }) => pose.blur ?? 0))
  return MARGIN + MARGIN_PER_BLUR * Math.max(0, ...blurs)
}

/**
 * Plans the picture of a posed layout; the scale is in pixels for each unit of the layout. A picture
 * beyond any texture, as of long credits or of letters that a pose stretches, is drawn coarser.
 */
export function TextRaster(
  compositor: Compositor,
  layout: TextLayout,
  margin = MARGIN,
  bounds = layout.bounds,
  scale = 1,
): TextRasterPlan {
  placeAtOrigin(layout, scale)
  const { pieces, extent } = collectPieces(layout.sprite, boxOf(bounds), scale)
  const [left, top, right, bottom] = widened(extent, margin)
  const width = Math.ceil(Math.max(1, right - left) * scale)
  const height = Math.ceil(Math.max(1, bottom - top) * scale)
  // No glyph is painted yet. One that a pose has shrunk still needs its whole canvas.
  const quads = pieces.flatMap((piece) =>
    piece.kind === 'blur' ? piece.quads : piece.kind === 'quad' ? [piece] : [],
  )
  for (const size of quads) assertWithinBudget(compositor, size)
  const excess = excessOf(compositor, { width, height })
  if (excess > 1) {
    // Halved, so that a text that keeps growing does not paint its glyphs anew in every frame.
    const coarser = scale / 2 ** Math.ceil(Math.log2(excess))
    return TextRaster(compositor, layout, margin, bounds, coarser)
  }
  const renderedBounds = { x: left, y: top, width: width / scale, height: height / scale }

  const render = (target: CompositorTexture): void => {
    const made = drawPieces(compositor, target, pieces, renderedBounds, scale)
    measureLayoutBytes(compositor, layout, passOf(compositor))
    textTrace.DRAW({ pieces: pieces.length, ...made, width, height })
  }
  return { width, height, render, layoutBounds: { ...bounds }, renderedBounds }
}

/** How many times longer a side is than the longest that can be drawn. */
function excessOf({ gl }: Compositor, { width, height }: Size): number {
  const longest = Math.max(width, height) / maxTextureSizeOf(gl)
  return Math.max(longest, Math.sqrt((width * height) / MAX_RASTER_PIXELS))
}

function assertWithinBudget(compositor: Compositor, size: Size): void {
  if (excessOf(compositor, size) <= 1) return
  const [width, height] = [size.width, size.height].map(Math.ceil)
  throw new Error(`Text raster exceeds texture budget: ${width}x${height}`)
}

/** Makes the layout's own space the world. */
function placeAtOrigin({ sprite }: TextLayout, scale: number): void {
  forEachNode(sprite, (node) => {
    if (node instanceof TextPiece) node.resolution = scale
  })
  sprite.position.copyFrom(sprite.pivot)
  const parent = sprite.enableTempParent()
  sprite.updateTransform()
  sprite.disableTempParent(parent)
}
