import { expect, onTestFinished } from 'vitest'

import type { Compositor } from '../compositor.ts'
import { createCompositor, destroyCompositor } from '../create-compositor.ts'
import type { CompositorOptions } from '../create-compositor.ts'
import { bindCanvas, bindTarget } from '../drawing/targets.ts'
import { readFramePixels } from '../frames/read-frame-pixels.ts'
import { loseContext } from '../gl/context.ts'
import { createTexture } from '../gl/textures.ts'
import type { CompositorTexture } from '../gl/textures.ts'
import { uploadImage } from '../gl/upload.ts'
import { beginVisualPass, endVisualPass } from '../visual-pass.ts'
import { pictureOf, upsideDown } from './pictures.ts'
import type { Picture } from './pictures.ts'

/** A refused draw throws nothing; it only sets this flag. */
export const expectNoGlError = ({ gl }: Compositor): void => {
  if (!gl.isContextLost()) expect(gl.getError(), 'WebGL error').toBe(gl.NO_ERROR)
}

/** Lives as long as the running test, which fails if WebGL refused anything. */
export const createTestCompositor = (options?: CompositorOptions): Compositor => {
  const compositor = createCompositor(new OffscreenCanvas(160, 90), options)
  onTestFinished(() => {
    try {
      expectNoGlError(compositor)
    } finally {
      destroyCompositor(compositor)
      loseContext(compositor.gl)
    }
  })
  return compositor
}

export const inVisualPass = <Result>(compositor: Compositor, draw: () => Result): Result => {
  beginVisualPass(compositor, compositor.canvas.width, compositor.canvas.height)
  try {
    return draw()
  } finally {
    endVisualPass(compositor)
  }
}

/** An uploaded texture holds the top row first; one filled by drawing holds it last. */
export type RowOrder = 'uploaded' | 'drawn'

export const textureOf = (
  compositor: Compositor,
  picture: Picture,
  order: RowOrder = 'uploaded',
): CompositorTexture => {
  const { data, width, height } = order === 'drawn' ? upsideDown(picture) : picture
  const texture = createTexture(compositor.gl, width, height)
  uploadImage(compositor, texture, new ImageData(data, width, height), width, height, false, false)
  return texture
}

/** The upright picture of a texture that holds its rows in that order. */
export const readTexture = (
  compositor: Compositor,
  texture: CompositorTexture,
  order: RowOrder,
): Picture => {
  const { gl } = compositor
  const { width, height } = texture
  const data = new Uint8ClampedArray(width * height * 4)
  bindTarget(compositor, texture)
  gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, data)
  bindCanvas(gl)
  expectNoGlError(compositor)
  return order === 'drawn' ? upsideDown({ width, height, data }) : { width, height, data }
}

export const readCanvas = (compositor: Compositor): Picture => {
  const { width, height } = compositor.canvas
  const picture = pictureOf(width, height, () => [])
  readFramePixels(compositor, 'rgba', width, height, new Uint8Array(picture.data.buffer))
  expectNoGlError(compositor)
  return picture
}

/** Pooled textures that nobody has given back, beside the composites kept for the next pass. */
export const texturesOnLoan = ({ texturePool, textCache }: Compositor): number =>
  texturePool.all.size - texturePool.free.length - textCache.composites.size
