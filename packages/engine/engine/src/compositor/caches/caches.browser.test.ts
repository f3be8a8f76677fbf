/*
 * Checks the compositor's caches for rasters, composites and pictures, and the texture pool
 * beneath them, on a real WebGL context in the browser. Most tests set a tiny byte budget, run a
 * few visual passes and then look at what is still cached, counted or on loan. The pass is the
 * unit of time here: what the current pass uses must stay, and room is made from what earlier
 * passes left. The helpers name cache entries by single letters, so a string such as "abc" stands
 * for three requests in order.
 */
import { expect, onTestFinished, test } from 'vitest'

import { onTraceBreach } from '../../trace/index.ts'
import type { Compositor } from '../compositor.ts'
import { drawQuad } from '../drawing/draw-quad.ts'
import { drawClipGeometry } from '../paint/draw-clip-geometry.ts'
import {
  createTestCompositor,
  expectSamePicture,
  inVisualPass,
  pictureOf,
  pixelAt,
  readCanvas,
  readTexture,
  texturesOnLoan,
} from '../testing/index.ts'
import { beginVisualPass, endVisualPass } from '../visual-pass.ts'
import { requestComposite } from './composites.ts'
import { invalidateFontGeneration } from './font-generation.ts'
import { requestPicture } from './pictures.ts'
import { peekRaster, requestRaster } from './rasters.ts'
import { acquireTexture, generateMipmaps, releaseTexture } from './texture-pool.ts'

/** A raster of side 10 takes 400 bytes and a few for its key. */
const raster = (compositor: Compositor, key: string, side = 10) =>
  requestRaster(compositor, key, () => ({
    width: side,
    height: side,
    image: new ImageData(side, side),
    metadata: side,
  }))

/**
 * Requests one raster for each letter, all in the same pass; a repeated letter asks for the same
 * key twice.
 */
const rasterPass = (compositor: Compositor, keys: string, side?: number): void =>
  inVisualPass(compositor, () => {
    for (const key of keys) raster(compositor, key, side)
  })

/**
 * Peeking needs a pass as well, but counts neither as a use nor as a hit, so looking does not
 * disturb the order of eviction or the statistics.
 */
const cachedRasters = (compositor: Compositor): string =>
  inVisualPass(compositor, () => [...'abcde'].filter((key) => peekRaster(compositor, key)).join(''))

/**
 * At 10 by 10 pixels a picture takes 400 bytes, the unit of the budgets below.
 */
const picture = (compositor: Compositor, key: string, pixels = () => new ImageData(10, 10)) =>
  requestPicture(compositor, { key, width: 10, height: 10, pixels, premultiply: false })

/**
 * Its return type, never, lets it stand in for a pixel source, a render function or a whole
 * producer.
 */
const fail = (): never => {
  throw new Error('No pixels')
}

test('requests belong inside one pass', () => {
  const compositor = createTestCompositor()
  expect(() => endVisualPass(compositor)).toThrow('Visual pass is not active')
  expect(() => raster(compositor, 'a')).toThrow('Raster requests require an active visual pass')
  expect(() => picture(compositor, 'a')).toThrow('Picture requests require an active visual pass')
  // The producer would throw "No pixels", so the expected message also shows that the pass is
  // checked before anything is produced.
  expect(() => requestComposite(compositor, 'a', fail)).toThrow('Composite requests require')
  beginVisualPass(compositor, 8, 8)
  expect(() => beginVisualPass(compositor, 8, 8)).toThrow('Visual pass is already active')
  // Half a pixel is no valid size. Because render is the failing function, these errors show that
  // the size is checked before drawing.
  const empty = { width: 0.5, height: 1, metadata: 0, render: fail }
  expect(() => requestRaster(compositor, 'a', () => empty)).toThrow('Raster dimensions must be')
  expect(() => requestComposite(compositor, 'a', () => empty)).toThrow('Composite dimensions')
})

// The budget of 1400 bytes holds three small rasters of a little over 400 bytes, not four.
test('a raster without room gets it at the end of the pass, from the longest unused', () => {
  const compositor = createTestCompositor({ textCacheBytes: 1400 })
  rasterPass(compositor, 'abc')
  rasterPass(compositor, 'a')
  // At 40,000 bytes this one is larger than the whole budget, so throwing others out for it would
  // be useless and all three stay.
  rasterPass(compositor, 'e', 100)
  expect(cachedRasters(compositor)).toBe('abc')
  // The raster d overflows and is not kept yet, but the end of the pass evicts b for it: a was
  // used again in the second pass, and b comes before c.
  rasterPass(compositor, 'd')
  expect(cachedRasters(compositor)).toBe('ac')
  // The first request now finds room and is a miss; the second is a hit.
  rasterPass(compositor, 'dd')
  expect(cachedRasters(compositor)).toBe('acd')
  // Everything cached is in use by this pass, so b overflows and nothing may be evicted for it.
  rasterPass(compositor, 'acdb')
  expect(cachedRasters(compositor)).toBe('acd')
  // Hits are a, the second d, then a, c and d. Misses are a, b, c, e, d, d and b. Overflows are e,
  // d and b, and the one eviction is b.
  expect(compositor.textCache.stats).toEqual({ hits: 5, misses: 7, overflows: 3, evictions: 1 })
})

test('rasters drawn with other fonts are not used again', () => {
  const compositor = createTestCompositor()
  const face = new FontFace('Arriving', 'local(Arriving)')
  onTestFinished(() => void document.fonts.delete(face))
  inVisualPass(compositor, () => {
    const { handle } = raster(compositor, 'a')
    document.fonts.add(face)
    // Fonts are compared only when that is due, so a face added in the middle of a pass goes
    // unnoticed until the next invalidation.
    expect(raster(compositor, 'a').handle).toBe(handle)
    invalidateFontGeneration()
    expect(raster(compositor, 'a').handle).not.toBe(handle)
  })
  // Changing a property of a face that is already present must count too. No explicit call is
  // needed, as the next pass begins with an invalidation.
  face.weight = '700'
  expect(cachedRasters(compositor)).toBe('')
  expect(compositor.textCache.bytes).toBe(0)
})

// With 0 bytes neither raster can be cached; with 500 there is room for one of the two. In both
// cases the inner request must not take or overwrite the texture that the outer one is drawing
// into.
test.each([0, 500])('a raster may draw another one with %d bytes of cache', (textCacheBytes) => {
  const compositor = createTestCompositor({ textCacheBytes })
  // Red grows with x and green with y, so a flipped or shifted copy would not compare as equal.
  const glyph = pictureOf(10, 10, (x, y) => [x * 20, y * 20, 0, 255])
  const size = { width: 10, height: 10, metadata: undefined }
  inVisualPass(compositor, () => {
    const { handle } = requestRaster(compositor, 'piece', () => ({
      ...size,
      render(target) {
        const image = new ImageData(glyph.data, 10, 10)
        const inner = requestRaster(compositor, 'glyph', () => ({ ...size, image }))
        drawQuad(compositor, inner.handle, { target })
      },
    }))
    expectSamePicture(readTexture(compositor, handle, 'uploaded'), glyph)
  })
  expect(compositor.textCache.bytes).toBeLessThanOrEqual(textCacheBytes)
})

// With no budget both rasters are overflows, so the second may get the texture of the first.
test('a raster without room shows nothing of the one before it, also where it is drawn small', () => {
  const compositor = createTestCompositor({ textCacheBytes: 0 })
  const colours = [
    [255, 0, 0, 255],
    [0, 0, 255, 255],
  ]
  const seen = inVisualPass(compositor, () =>
    colours.map((colour, key) => {
      const { data, width, height } = pictureOf(64, 64, () => colour)
      const image = new ImageData(data, width, height)
      const source = { width, height, image, metadata: undefined }
      const { handle } = requestRaster(compositor, key, () => source)
      // Drawing 64 pixels into 16 would sample a reduced mip level where there is one, so levels
      // left over from the red image would show up in the blue result.
      drawClipGeometry(compositor, handle, {}, { width: 16, height: 16 })
      return pixelAt(readCanvas(compositor), 80, 45)
    }),
  )
  expect(seen).toEqual(colours)
})

test('a multisampled frame over its budget is dropped, and reported once for a run of passes', () => {
  const compositor = createTestCompositor({ textCacheBytes: 0 })
  const breaches: string[] = []
  onTestFinished(onTraceBreach(({ code }) => breaches.push(code)))
  // The first two passes are one run over the budget and give one report. The small frame ends the
  // run, so the last pass reports again: two reports for three frames that are too large.
  for (const side of [800, 800, 10, 800]) {
    const source = { width: side, height: side, metadata: undefined, render: () => undefined }
    inVisualPass(compositor, () => requestRaster(compositor, 'a', () => source))
    // The width of 0 after a large frame shows that it does not outlive its pass, while the small
    // one is kept.
    expect(compositor.multisample!.width).toBe(side === 10 ? 10 : 0)
  }
  expect(breaches).toEqual(['gpu.TEXT_FRAME_BUDGET', 'gpu.TEXT_FRAME_BUDGET'])
})

test('pictures push out only those that the pass does not show', () => {
  const compositor = createTestCompositor({ stillTextureBytes: 800 })
  const ownedIn = (keys: string): boolean[] =>
    inVisualPass(compositor, () => [...keys].map((key) => picture(compositor, key).owned))
  // The budget of 800 bytes holds a and b. Both are shown in this pass, so c gets a pooled texture
  // that the caller owns.
  expect(ownedIn('abc')).toEqual([false, false, true])
  expect(ownedIn('a')).toEqual([false])
  // Now b is the longest unused and makes way, since a was shown one pass later.
  expect(ownedIn('c')).toEqual([false])
  expect([...compositor.pictures.entries.keys()]).toEqual(['a', 'c'])
})

test('a composite stays until a pass shows others, or fonts arrive', () => {
  const compositor = createTestCompositor()
  const drawn: string[] = []
  const showing = (keys: string): void =>
    inVisualPass(compositor, () => {
      for (const key of keys) {
        const render = () => void drawn.push(key)
        const { metadata } = requestComposite(compositor, key, () => ({
          width: 4,
          height: 4,
          metadata: key,
          render,
        }))
        expect(metadata).toBe(key)
      }
    })
  // The first pass draws a and b, the second draws nothing, and the empty one releases nothing.
  // The fourth shows b alone, which drops a, so the fifth has to draw a again: "aba".
  for (const keys of ['aab', 'ab', '', 'b', 'ab']) showing(keys)
  expect(drawn.join('')).toBe('aba')
  const face = new FontFace('Arriving', 'local(Arriving)')
  onTestFinished(() => void document.fonts.delete(face))
  document.fonts.add(face)
  // The new face changes the cache key, so b is drawn again although its own key is the same, and
  // the older entries go at the end of the pass.
  showing('b')
  expect(drawn.join('')).toBe('abab')
  expect([compositor.textCache.composites.size, texturesOnLoan(compositor)]).toEqual([1, 0])
})

test('composites are kept only as far as there is room', () => {
  const compositor = createTestCompositor({ textCacheBytes: 100 })
  const source = { width: 4, height: 4, metadata: undefined, render: () => undefined }
  inVisualPass(compositor, () => {
    // Each takes 4 × 4 × 4 = 64 bytes, so the first fits into 100 and the second would make 128.
    for (const key of 'abc') requestComposite(compositor, key, () => source)
  })
  expect(compositor.textCache.composites.size).toBe(1)
})

// The two budgets lead through both paths: with 0 bytes a picture is filled in a pooled texture,
// with 10,000 in one made for the cache. Either must be given back when drawing throws.
test.each([0, 10_000])('a failed request leaves nothing behind with budgets of %d', (bytes) => {
  const compositor = createTestCompositor({ textCacheBytes: bytes, stillTextureBytes: bytes })
  const failing = () => ({ width: 4, height: 4, metadata: undefined, render: fail })
  inVisualPass(compositor, () => {
    expect(() => requestRaster(compositor, 'a', failing)).toThrow('No pixels')
    expect(() => requestComposite(compositor, 'a', failing)).toThrow('No pixels')
    expect(() => picture(compositor, 'a', fail)).toThrow('No pixels')
  })
  const { textCache, pictures } = compositor
  expect([textCache.bytes, pictures.bytes, texturesOnLoan(compositor)]).toEqual([0, 0, 0])
})

test('ever new sizes do not make the pool grow', () => {
  const { texturePool: pool } = createTestCompositor()
  // No pass ends in this test, so the bound has to hold through acquiring and releasing alone.
  for (let side = 1; side <= 40; side++) releaseTexture(pool, acquireTexture(pool, side, side))
  expect(pool.all.size).toBe(8)
})

test('the pool lends a texture of the asked size, counts mip chains and trims its oldest', () => {
  const compositor = createTestCompositor({ texturePoolBytes: 50 })
  const { gl, texturePool: pool } = compositor
  const older = acquireTexture(pool, 2, 2)
  const newer = acquireTexture(pool, 4, 2)
  releaseTexture(pool, newer)
  releaseTexture(pool, older)
  // The texture released last is the other one, so the match must be by size and not by order.
  expect(acquireTexture(pool, 4, 2)).toBe(newer)
  generateMipmaps(compositor, newer)
  releaseTexture(pool, newer)
  // The mip chain of the 4 by 2 texture takes 32 + 8 + 4 = 44 bytes, and the plain 2 by 2 one 16.
  // The sum of 60 is over the budget of 50, yet stays until a pass has run.
  expect(pool.bytes).toBe(16 + 44)
  inVisualPass(compositor, () => undefined)
  // Deleting the older one is enough, as 44 bytes fit.
  expect([gl.isTexture(older.texture), gl.isTexture(newer.texture)]).toEqual([false, true])
})
