import { BaseTexture, Sprite, Texture } from '../../scene-graph/index.ts'

/** Must be loaded before a glyph mask is drawn. */
export const GLYPH_MASK_FAMILY = 'Archivo Black'

const OVERSAMPLING = 4
const GLYPH_SHARE_OF_HEIGHT = 0.7

const maskGlyphChar = (id: string): string => (/^(letter|number)_/.test(id) ? id.slice(7) : '')

/** A white glyph in the middle of a sprite that covers the given size. */
export function renderGlyphMaskCanvas(
  id: string,
  width: number,
  height: number,
  maxTextureSize = Infinity,
): Sprite {
  const factor = Math.min(OVERSAMPLING, maxTextureSize / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width * factor))
  canvas.height = Math.max(1, Math.round(height * factor))
  const context = canvas.getContext('2d')!
  context.font = `400 ${height * factor * GLYPH_SHARE_OF_HEIGHT}px "${GLYPH_MASK_FAMILY}"`
  context.textAlign = 'center'
  context.fillStyle = '#ffffff'
  // The middle of the em lies below that of a capital, which would be cut off at the top.
  const capital = context.measureText('H').actualBoundingBoxAscent
  context.fillText(maskGlyphChar(id), canvas.width / 2, (canvas.height + capital) / 2)

  const sprite = new Sprite(new Texture(new BaseTexture(canvas, { resolution: factor / 2 })))
  sprite.anchor.set(0.5)
  sprite.scale.set(0.5)
  return sprite
}
