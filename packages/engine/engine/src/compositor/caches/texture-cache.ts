import type { CompositorTexture } from '../gl/textures.ts'

/** What the caches of rasters and of pictures share: textures by key, aged by pass. */

export type CachedTexture = { handle: CompositorTexture; bytes: number; lastUsedPass: number }

export type TextureCache<Entry extends CachedTexture> = {
  readonly entries: Map<string, Entry>
  bytes: number
  readonly maxBytes: number
  readonly stats: { hits: number; misses: number; overflows: number; evictions: number }
}

export type PictureCache = TextureCache<CachedTexture>

/** A texture that the compositor owns, with whatever its producer said about it. */
export type DescribedTexture<Metadata> = { handle: CompositorTexture; metadata: Metadata }

type RasterEntry = CachedTexture & { metadata: unknown; fontGeneration: number }

/** Also holds the state of the visual pass. */
export type RasterCache = TextureCache<RasterEntry> & {
  /** Passes begun so far: the number of the current one. */
  pass: number
  active: boolean
  /** Bytes of the rasters that found no room in this pass, and get it at its end. */
  readonly pending: Map<string, number>
  readonly composites: Map<string, DescribedTexture<unknown> & { lastUsedPass: number }>
  /** Hold the rasters that overflow; one that overflows while another is drawn takes the next. */
  readonly transients: CompositorTexture[]
  transientsBeingFilled: number
}

export const createTextureCache = <Entry extends CachedTexture>(
  maxBytes: number,
): TextureCache<Entry> => ({
  entries: new Map(),
  bytes: 0,
  maxBytes,
  stats: { hits: 0, misses: 0, overflows: 0, evictions: 0 },
})

export const createRasterCache = (maxBytes: number): RasterCache => ({
  ...createTextureCache<RasterEntry>(maxBytes),
  pass: 0,
  active: false,
  pending: new Map(),
  composites: new Map(),
  transients: [],
  transientsBeingFilled: 0,
})

export const requireActivePass = (
  { active }: RasterCache,
  requests: 'Raster' | 'Picture' | 'Composite',
): void => {
  if (!active) throw new Error(`${requests} requests require an active visual pass`)
}

export const requirePixelSize = (
  { width, height }: { width: number; height: number },
  subject: 'Raster' | 'Composite',
): void => {
  if (![width, height].every((side) => Number.isInteger(side) && side > 0)) {
    throw new Error(`${subject} dimensions must be positive integers`)
  }
}

/** Looks an entry up for use in this pass, and counts the outcome. */
export const takeCached = <Entry extends CachedTexture>(
  cache: TextureCache<Entry>,
  key: string,
  pass: number,
): Entry | undefined => {
  const entry = cache.entries.get(key)
  cache.stats[entry ? 'hits' : 'misses'] += 1
  if (entry) entry.lastUsedPass = pass
  return entry
}

/** The entries that this pass has not used, longest unused first. */
export const idleEntriesOf = <Entry extends CachedTexture>(
  cache: TextureCache<Entry>,
  pass: number,
): [key: string, entry: Entry][] =>
  [...cache.entries]
    .filter(([, entry]) => entry.lastUsedPass !== pass)
    .sort(([, a], [, b]) => a.lastUsedPass - b.lastUsedPass)

export const evict = <Entry extends CachedTexture>(
  gl: WebGL2RenderingContext,
  cache: TextureCache<Entry>,
  key: string,
): void => {
  const { handle, bytes } = cache.entries.get(key)!
  gl.deleteTexture(handle.texture)
  cache.entries.delete(key)
  cache.bytes -= bytes
  cache.stats.evictions += 1
}

export const emptyTextureCache = <Entry extends CachedTexture>(
  gl: WebGL2RenderingContext,
  cache: TextureCache<Entry>,
): void => {
  for (const { handle } of cache.entries.values()) gl.deleteTexture(handle.texture)
  cache.entries.clear()
  cache.bytes = 0
}
