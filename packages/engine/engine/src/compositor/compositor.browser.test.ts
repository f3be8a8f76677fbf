/*
 * Exercises the compositor on real WebGL2 contexts in a browser: whether GPU objects pile up or
 * outlive it, which canvases and budgets it refuses, and how it behaves with oversized textures
 * and a lost context. `watchObjects` counts living objects through spies on the context, while
 * `drawScene` fills one pass with cache requests, a blur and a readback. The spies must be in
 * place before the compositor is created, or its first objects go uncounted.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { collectCacheUsage } from '../device/index.ts'
import { uploadImage } from './gl/upload.ts'
import {
  acquireTexture,
  beginVisualPass,
  blurTexture,
  createCompositor,
  destroyCompositor,
  drawQuad,
  loseContext,
  maxTextureSizeOf,
  readFramePixels,
  releaseTexture,
  requestComposite,
  requestPicture,
  requestRaster,
  requestShaders,
  WebGLContextLostError,
} from './index.ts'
import type { Compositor } from './index.ts'
import { QUAD_FRAGMENT } from './shaders/quad-sources.ts'
import { createTestCompositor, inVisualPass, texturesOnLoan } from './testing/index.ts'

const KINDS = [
  'Texture',
  'Program',
  'Shader',
  'Buffer',
  'Sampler',
  'Framebuffer',
  'Renderbuffer',
  'VertexArray',
] as const

/** Counts the objects of a context that were made and not deleted. */
const watchObjects = (gl: WebGL2RenderingContext): (() => number) => {
  // The spies still call the real methods, so the context keeps working and their results are the
  // actual objects.
  const made = KINDS.map((kind) => vi.spyOn(gl, `create${kind}`))
  const deleted = KINDS.map((kind) => vi.spyOn(gl, `delete${kind}`))
  return () => {
    // A set of the arguments, so deleting an object twice, or deleting null, does not distort the
    // count.
    const gone = new Set<unknown>(deleted.flatMap((spy) => spy.mock.calls.flat()))
    const objects = made.flatMap((spy) => spy.mock.results.map(({ value }): unknown => value))
    return objects.filter((object) => !gone.has(object)).length
  }
}

/** New pictures and rasters in every pass, as in a video whose captions keep changing. */
const drawScene = (compositor: Compositor, moment: number): void => {
  // Padding gives every key three characters, 7 becoming `007`, so each raster takes the same
  // number of bytes and the cache fills alike in every run of passes.
  const key = String(moment).padStart(3, '0')
  const size = { width: 8, height: 8, metadata: undefined }
  const pixels = (): ImageData => new ImageData(8, 8)
  const { handle } = requestPicture(compositor, { ...size, key, pixels, premultiply: true })
  const render = (target: typeof handle): void => drawQuad(compositor, handle, { target })
  drawQuad(compositor, requestRaster(compositor, key, () => ({ ...size, render })).handle)
  const composite = requestComposite(compositor, key, () => ({ ...size, render }))
  // The blurred texture is on loan from the pool and has to go back, or each pass would need
  // another one.
  releaseTexture(compositor.texturePool, blurTexture(compositor, composite.handle, 2))
  // A 4 by 2 frame in NV12 has 8 bytes of luma and 4 of interleaved chroma, 12 in all.
  readFramePixels(compositor, 'nv12', 4, 2, new Uint8Array(12))
}

test('playing holds no more and more objects, and destroying leaves none', () => {
  const canvas = new OffscreenCanvas(16, 16)
  const gl = canvas.getContext('webgl2', { antialias: false })!
  onTestFinished(() => loseContext(gl))
  const countAlive = watchObjects(gl)
  const compositor = createCompositor(canvas, { textCacheBytes: 1000, stillTextureBytes: 1000 })
  const alive = Array.from({ length: 30 }, (_, moment) => {
    inVisualPass(compositor, () => drawScene(compositor, moment))
    return countAlive()
  })
  // Caches and pool fill up during the first passes, so the peak of the first ten is compared with
  // that of the other twenty. A leak of even one object per pass would raise the later peak.
  expect(Math.max(...alive.slice(10))).toBe(Math.max(...alive.slice(0, 10)))
  // An 8 by 8 picture takes 256 bytes: three make 768, and a fourth would make 1024, over the
  // budget.
  expect(collectCacheUsage()).toContainEqual(
    expect.objectContaining({ cache: 'stillTextures', bytes: 768, budget: 1000, entries: 3 }),
  )

  beginVisualPass(compositor, 16, 16)
  // Destroying is tried in the middle of a pass and just after a shader was requested, not only at
  // rest.
  requestShaders(compositor, [{ id: 'under way', fragment: QUAD_FRAGMENT }], true)
  drawScene(compositor, 30)
  destroyCompositor(compositor)
  expect([countAlive(), gl.getError()]).toEqual([0, gl.NO_ERROR])
  expect(collectCacheUsage().map(({ cache }) => cache)).not.toContain('stillTextures')
})

test('a compositor that cannot be made says why', () => {
  const taken = new OffscreenCanvas(1, 1)
  // A canvas keeps the kind of context it gave first, so WebGL2 can no longer be had from this
  // one.
  taken.getContext('2d')
  expect(() => createCompositor(taken)).toThrow('WebGL2 is not available')

  const canvas = new OffscreenCanvas(1, 1)
  expect(() => createCompositor(canvas, { textCacheBytes: -1 })).toThrow(
    'Text cache budget must be finite and nonnegative',
  )
  expect(() => createCompositor(canvas, { stillTextureBytes: Infinity })).toThrow(
    'Still texture budget must be finite and nonnegative',
  )
  // The canvas hands out the same context on later calls, so `createCompositor` meets the one lost
  // here.
  loseContext(canvas.getContext('webgl2')!)
  expect(() => createCompositor(canvas)).toThrow(WebGLContextLostError)
})

test('a texture beyond the limit of the GPU is refused, and nothing is lost over it', () => {
  const compositor = createTestCompositor()
  const { gl, texturePool } = compositor
  // The smallest width that must be refused; the message names the limit itself, one less.
  const tooWide = maxTextureSizeOf(gl) + 1
  const message = `A ${tooWide}x1 texture exceeds the maximum texture size of ${tooWide - 1}`
  const texture = acquireTexture(texturePool, 2, 2)
  const image = new ImageData(tooWide, 1)
  expect(() => uploadImage(compositor, texture, image, 4, 4, false, false)).toThrow(message)
  releaseTexture(texturePool, texture)
  expect(() => acquireTexture(texturePool, tooWide, 1)).toThrow(message)
  // The refused upload left the texture at its old width, and the refused loan took nothing from
  // the pool.
  expect([texture.width, texturesOnLoan(compositor)]).toEqual([2, 0])
})

test('a pass on a lost context ends in order', () => {
  const compositor = createTestCompositor()
  loseContext(compositor.gl)
  expect(() => inVisualPass(compositor, () => drawScene(compositor, 0))).toThrow(
    WebGLContextLostError,
  )
  // The pass was closed and the pooled textures went back although the drawing threw.
  expect([compositor.textCache.active, texturesOnLoan(compositor)]).toEqual([false, 0])
})
