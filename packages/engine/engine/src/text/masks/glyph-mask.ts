import type { Size } from '../../compositor/index.ts'
import { BaseTexture, Sprite, Texture } from '../../scene-graph/index.ts'

/** Must be loaded before a glyph mask is drawn. */
export const GLYPH_MASK_FAMILY = 'Archivo Black'

const OVERSAMPLING = 4
const GLYPH_SHARE_OF_HEIGHT = 0.7
/** In pixels. Larger text is measured to a 64th of its size only. */
const MEASURED_SIZE = 256
/** As a share of the room: round letters reach a little below the others. */
const UNSEEN_EXCESS = 0.0125

const maskGlyphChar = (id: string): string => (/^(letter|number)_/.test(id) ? id.slice(7) : '')

const fontOf = (size: number): string => `400 ${size}px "${GLYPH_MASK_FAMILY}"`

type Fit = { scale: number; shift: number }
const FITS: Fit = { scale: 1, shift: 0 }

/** Brings ink that reaches so far to either side of the middle into the room around that. */
function fitInk(before: number, after: number, middle: number, room: number): Fit {
  if (Math.max(before, after) <= room * (0.5 + UNSEEN_EXCESS)) return FITS
  const scale = Math.min(1, room / (before + after))
  return { scale, shift: middle - scale * (middle + (after - before) / 2) }
}

/** Makes a glyph in the middle narrower or shorter where the room around that would cut it. */
function squeezeGlyph(
  context: CanvasRenderingContext2D,
  ink: TextMetrics,
  inkScale: number,
  capital: number,
  room: Size,
): void {
  const { width, height } = context.canvas
  const [left, right] = [ink.actualBoundingBoxLeft, ink.actualBoundingBoxRight]
  const above = ink.actualBoundingBoxAscent * inkScale - capital / 2
  const below = ink.actualBoundingBoxDescent * inkScale + capital / 2
  const across = fitInk(left * inkScale, right * inkScale, width / 2, room.width)
  const down = fitInk(above, below, height / 2, room.height)
  // Even a transform that changes nothing would draw some edges a little differently.
  if (across === FITS && down === FITS) return
  context.setTransform(across.scale, 0, 0, down.scale, across.shift, down.shift)
}

/** A white glyph in the middle of a sprite that covers the given size, of which a share is shown. */
export function renderGlyphMaskCanvas(
  id: string,
  width: number,
  height: number,
  maxTextureSize = Infinity,
  shown: Size = { width: 1, height: 1 },
): Sprite {
  const char = maskGlyphChar(id)
  const factor = Math.min(OVERSAMPLING, maxTextureSize / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width * factor))
  canvas.height = Math.max(1, Math.round(height * factor))
  const context = canvas.getContext('2d')!
  const size = height * factor * GLYPH_SHARE_OF_HEIGHT
  context.textAlign = 'center'
  context.fillStyle = '#ffffff'
  context.font = fontOf(MEASURED_SIZE)
  const ink = context.measureText(char)
  context.font = fontOf(size)
  // The middle of the em lies below that of a capital, which would be cut off at the top.
  const capital = context.measureText('H').actualBoundingBoxAscent
  const room = { width: canvas.width * shown.width, height: canvas.height * shown.height }
  squeezeGlyph(context, ink, size / MEASURED_SIZE, capital, room)
  context.fillText(char, canvas.width / 2, (canvas.height + capital) / 2)

  const sprite = new Sprite(new Texture(new BaseTexture(canvas, { resolution: factor / 2 })))
  sprite.anchor.set(0.5)
  sprite.scale.set(0.5)
  return sprite
}
