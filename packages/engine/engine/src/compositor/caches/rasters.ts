/*
 * Produces textures on demand and keeps them by key under a byte budget. A request looks in the
 * cache first; on a miss the producer runs, and its raster becomes an entry that counts against
 * the budget or, without room, goes into a reusable transient texture. Overflows are noted in
 * `pending`, from which the eviction step works out how many idle entries to give up. Requests
 * need an active pass, because the pass number tells used entries from idle ones.
 */
import type { Compositor } from '../compositor.ts'
import { renderMultisampled } from '../drawing/render-multisampled.ts'
import { createTexture, resizeTexture, textureBytes } from '../gl/textures.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import { uploadImage } from '../gl/upload.ts'
import { fontFacesGeneration } from './font-generation.ts'
import {
  evict,
  idleEntriesOf,
  requireActivePass,
  requirePixelSize,
  takeCached,
} from './texture-cache.ts'
import type { DescribedTexture } from './texture-cache.ts'
import { generateMipmaps } from './texture-pool.ts'

/** Either way the texture holds the top row first; `render` draws multisampled, with a stencil. */
export type RasterSource<Metadata> = Size & { metadata: Metadata; mipmaps?: boolean } & (
    | { image: TexImageSource }
    | { render: (target: CompositorTexture) => void }
  )

const BYTES_PER_CHARACTER = 2

/**
 * The font generation is part of the key, so entries made before it changed no longer match and
 * are drawn anew. Keys compare by their JSON text: separate but equal structures share an entry.
 */
const cacheKeyOf = (fontGeneration: number, key: unknown): string =>
  JSON.stringify([fontGeneration, key])

const rasterBytes = (cacheKey: string, source: RasterSource<unknown>): number => {
  // `JSON.stringify` gives undefined for undefined metadata, which then counts as no characters.
  const metadataText = JSON.stringify(source.metadata) as string | undefined
  const characters = cacheKey.length + (metadataText?.length ?? 0)
  // With the nine-character key `[0,"007"]` and no metadata, 18 bytes are added to those of the
  // texture.
  return textureBytes(source) + characters * BYTES_PER_CHARACTER
}

const fill = (
  compositor: Compositor,
  texture: CompositorTexture,
  source: RasterSource<unknown>,
  premultiply: boolean,
): void => {
  const { width, height } = source
  if ('render' in source) {
    // A transient texture may still have the size of an earlier raster.
    resizeTexture(compositor.gl, texture, width, height)
    renderMultisampled(compositor, texture, source.render)
  } else {
    uploadImage(compositor, texture, source.image, width, height, false, premultiply)
  }
  // The smaller levels are computed from the full-size one, so this must follow the drawing.
  if (source.mipmaps) generateMipmaps(compositor, texture)
}

const fillCached = (
  compositor: Compositor,
  source: RasterSource<unknown>,
  premultiply: boolean,
  bytes: number,
): CompositorTexture => {
  const { gl, textCache: cache } = compositor
  const texture = createTexture(gl, source.width, source.height)
  // Counted first: a render may request rasters of its own, which must not take this room.
  cache.bytes += bytes
  try {
    fill(compositor, texture, source, premultiply)
  } catch (error) {
    // No entry refers to the texture yet, so both the reserved bytes and the texture are given
    // back here.
    cache.bytes -= bytes
    gl.deleteTexture(texture.texture)
    throw error
  }
  return texture
}

const fillTransient = (
  compositor: Compositor,
  source: RasterSource<unknown>,
  premultiply: boolean,
): CompositorTexture => {
  const { gl, textCache: cache } = compositor
  const depth = cache.transientsBeingFilled
  // The nesting depth picks the slot: an outer raster fills slot 0, and one that overflows during
  // its `render` finds the counter at 1 and takes slot 1. Sharing a slot would overwrite the outer
  // raster's target while it is being drawn.
  const texture = (cache.transients[depth] ??= createTexture(gl, source.width, source.height))
  cache.transientsBeingFilled += 1
  try {
    fill(compositor, texture, source, premultiply)
  } finally {
    cache.transientsBeingFilled -= 1
  }
  // A record of its own: what was noted of the raster before must not pass for this one's.
  return { ...texture }
}

/** Draw the result right away: a raster that found no room lasts only until the next such one. */
export const requestRaster = <Metadata>(
  compositor: Compositor,
  key: unknown,
  produce: () => RasterSource<Metadata>,
  premultiply = true,
): DescribedTexture<Metadata> => {
  const { textCache: cache } = compositor
  requireActivePass(cache, 'Raster')
  const fontGeneration = fontFacesGeneration()
  const cacheKey = cacheKeyOf(fontGeneration, key)
  const cached = takeCached(cache, cacheKey, cache.pass)
  if (cached) return { handle: cached.handle, metadata: cached.metadata as Metadata }

  const source = produce()
  requirePixelSize(source, 'Raster')
  const { metadata } = source
  const bytes = rasterBytes(cacheKey, source)
  // With 1000 bytes allowed and 800 in use, a raster of 274 would make 1074 and goes to a
  // transient texture; one of exactly 200 is still cached.
  if (cache.bytes + bytes <= cache.maxBytes) {
    const handle = fillCached(compositor, source, premultiply, bytes)
    const lastUsedPass = cache.pass
    cache.entries.set(cacheKey, { handle, metadata, bytes, fontGeneration, lastUsedPass })
    return { handle, metadata }
  }
  const handle = fillTransient(compositor, source, premultiply)
  cache.stats.overflows += 1
  // A raster larger than the whole budget is not noted, since no eviction could make it fit. The
  // map counts a key once, however often it overflows.
  if (bytes <= cache.maxBytes) cache.pending.set(cacheKey, bytes)
  return { handle, metadata }
}

/** The metadata of a cached raster, without counting as a use. */
export const peekRaster = <Metadata = unknown>(
  { textCache: cache }: Compositor,
  key: unknown,
): Metadata | undefined => {
  requireActivePass(cache, 'Raster')
  return cache.entries.get(cacheKeyOf(fontFacesGeneration(), key))?.metadata as Metadata | undefined
}

/** Drops what was drawn with older fonts, and makes room for what overflowed in this pass. */
export const evictIdleRasters = ({ gl, textCache: cache }: Compositor): void => {
  const idle = idleEntriesOf(cache, cache.pass)
  const idleBytes = idle.reduce((sum, [, entry]) => sum + entry.bytes, 0)
  // What would be free if all idle entries went: with 1000 allowed, 900 in use and 600 of that
  // idle, the room is 700.
  const room = cache.maxBytes - (cache.bytes - idleBytes)
  let need = 0
  // With room for 700, pending rasters of 500 and 400 give a need of 700, while one of 800 is
  // skipped.
  for (const bytes of cache.pending.values()) if (bytes <= room) need = Math.min(room, need + bytes)
  const generation = fontFacesGeneration()
  for (const [key, { fontGeneration }] of idle) {
    // `evict` lowers `cache.bytes`, so the free space is measured anew for each entry. The longest
    // unused go first; once the need is met, only entries with outdated fonts are still dropped.
    if (fontGeneration !== generation || cache.maxBytes - cache.bytes < need) evict(gl, cache, key)
  }
}

export const deleteTransientRasters = ({ gl, textCache }: Compositor): void => {
  // `splice(0)` empties the list as it hands over the textures, so a second call finds nothing to
  // delete and a later overflow makes a new texture.
  for (const { texture } of textCache.transients.splice(0)) gl.deleteTexture(texture)
}
