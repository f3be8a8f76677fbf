import type { ClipMask, PaletteSlots } from '@kavrix/editor-document'

import {
  type Compositor,
  type CompositorTexture,
  drawClipGeometry,
  drawPaint,
  drawQuad,
  renderComposite,
  type Size,
} from '../../compositor/index.ts'
import { renderFrameMask } from '../../text/masks/index.ts'
import type { Placement } from '../plans/index.ts'
import type { PlacedPicture } from './placed-picture.ts'
import { wholePixels, withComposite } from './surface.ts'

type Masking = {
  mask: ClipMask
  placement: Placement
  visible: PlacedPicture['visible']
  /** The shape's box in pixels, and how many of them make a unit. */
  pixels: Size
  units: number
  palette?: PaletteSlots
}

/** The picture cut to its shape, top row first; the caller gives it back to the pool. */
export function maskPicture(
  compositor: Compositor,
  texture: CompositorTexture,
  { mask, placement, visible, pixels, units, palette }: Masking,
): CompositorTexture {
  const { cornerRadius, stroke } = placement.framing
  // A letter reaches beyond its box, so there is as much around what is visible as in the source.
  const isGlyph = mask.shape === 'glyph'
  const aroundVisible = {
    x: visible.x + (visible.width - 1) / 2,
    y: visible.y + (visible.height - 1) / 2,
    width: 1,
    height: 1,
  }
  const width = wholePixels(pixels.width / (isGlyph ? visible.width : 1))
  const height = wholePixels(pixels.height / (isGlyph ? visible.height : 1))
  const drawGeometry = (target: CompositorTexture): void => {
    const sourceWindow = isGlyph ? aroundVisible : visible
    const options = { target, width, height, sourceWindow, geometryReflection: placement.transform }
    drawClipGeometry(compositor, texture, { cornerRadius }, options)
    if (isGlyph || !stroke || stroke.width === 0) return
    const border = stroke.width * units
    const key = `frame-outline:${JSON.stringify([mask, border, stroke.style])}`
    const box = { width, height }
    const outline = renderFrameMask(compositor, key, width, height, mask, border, box, stroke.style)
    drawPaint(compositor, stroke.paint, palette, { target, ...box, mask: outline })
  }
  return withComposite(compositor, { width, height }, drawGeometry, (geometry) => {
    const key = `frame-mask:${JSON.stringify([mask, pixels.width, pixels.height])}`
    const shape = renderFrameMask(compositor, key, width, height, mask, 0, pixels)
    return renderComposite(compositor, width, height, (target) =>
      drawQuad(compositor, geometry, { target, mask: shape, maskFlipY: true, blend: false }),
    )
  })
}
