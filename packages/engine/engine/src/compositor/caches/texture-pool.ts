import {
  checkTextureSize,
  createTexture,
  resizeTexture,
  textureBytes,
  withBoundTexture,
} from '../gl/textures.ts'
import type { CompositorTexture } from '../gl/textures.ts'

/** Scratch textures. Only idle ones count against the budget. */
export type TexturePool = {
  readonly gl: WebGL2RenderingContext
  /** The most recently released last. */
  readonly free: CompositorTexture[]
  /** Free or on loan. */
  readonly all: Set<WebGLTexture>
  readonly mipmapped: Set<WebGLTexture>
  bytes: number
  readonly maxBytes: number
  readonly stats: { evictions: number }
  isDestroyed: boolean
}

const KEPT_SIZES = 8
const MOST_SPARES = 4

export const createTexturePool = (gl: WebGL2RenderingContext, maxBytes: number): TexturePool => ({
  gl,
  free: [],
  all: new Set(),
  mipmapped: new Set(),
  bytes: 0,
  maxBytes,
  stats: { evictions: 0 },
  isDestroyed: false,
})

const pooledTextureBytes = (pool: TexturePool, texture: CompositorTexture): number => {
  let bytes = textureBytes(texture)
  if (!pool.mipmapped.has(texture.texture)) return bytes
  let { width, height } = texture
  while (width > 1 || height > 1) {
    width = Math.max(1, width >> 1)
    height = Math.max(1, height >> 1)
    bytes += textureBytes({ width, height })
  }
  return bytes
}

/**
 * Giving a texture another size costs as much as a new one, and the size that it had is usually
 * asked for again in the next frame. So only a well-filled pool resizes, and then its oldest.
 */
const takeIdle = (
  { free }: TexturePool,
  width: number,
  height: number,
): CompositorTexture | undefined => {
  const fitting = free.findLastIndex((idle) => idle.width === width && idle.height === height)
  if (fitting >= 0) return free.splice(fitting, 1)[0]
  return free.length >= KEPT_SIZES ? free.shift() : undefined
}

/** The contents are whatever its last holder left. Release it exactly once. */
export const acquireTexture = (
  pool: TexturePool,
  width: number,
  height: number,
): CompositorTexture => {
  checkTextureSize(pool.gl, { width, height })
  const idle = takeIdle(pool, width, height)
  if (idle) pool.bytes -= pooledTextureBytes(pool, idle)
  const texture = idle ?? createTexture(pool.gl, width, height)
  pool.all.add(texture.texture)
  resizeTexture(pool.gl, texture, width, height)
  return texture
}

export const releaseTexture = (pool: TexturePool, texture: CompositorTexture): void => {
  pool.free.push(texture)
  pool.bytes += pooledTextureBytes(pool, texture)
}

/**
 * A texture that leaves the pool and belongs to the caller. New memory costs more than to fill it, so
 * who has one for each frame of a video hands it back. Both get a record of their own: what was noted
 * of a texture's picture must not pass for the next one's.
 */
export const withdrawTexture = (
  pool: TexturePool,
  width: number,
  height: number,
): CompositorTexture => {
  const { texture } = acquireTexture(pool, width, height)
  pool.all.delete(texture)
  pool.mipmapped.delete(texture)
  return { texture, width, height }
}

/** Takes a texture from its owner, to lend it or to delete it. */
export const handOverTexture = (
  pool: TexturePool,
  { texture, width, height }: CompositorTexture,
): void => {
  const spares = pool.free.filter((idle) => idle.width === width && idle.height === height)
  if (pool.isDestroyed || spares.length >= MOST_SPARES) {
    pool.gl.deleteTexture(texture)
    return
  }
  pool.all.add(texture)
  releaseTexture(pool, { texture, width, height })
}

/** Lends a texture for the time of `use`. */
export const withPooledTexture = <Result>(
  pool: TexturePool,
  width: number,
  height: number,
  use: (texture: CompositorTexture) => Result,
): Result => {
  const texture = acquireTexture(pool, width, height)
  try {
    return use(texture)
  } finally {
    releaseTexture(pool, texture)
  }
}

/** A texture that the caller must release, unless `fill` throws. */
export const acquireFilledTexture = (
  pool: TexturePool,
  width: number,
  height: number,
  fill: (texture: CompositorTexture) => void,
): CompositorTexture => {
  const texture = acquireTexture(pool, width, height)
  try {
    fill(texture)
  } catch (error) {
    releaseTexture(pool, texture)
    throw error
  }
  return texture
}

export const generateMipmaps = (
  { texturePool: pool }: { texturePool: TexturePool },
  { texture }: CompositorTexture,
): void => {
  const { gl } = pool
  withBoundTexture(gl, texture, () => gl.generateMipmap(gl.TEXTURE_2D))
  if (pool.all.has(texture)) pool.mipmapped.add(texture)
}

export const trimTexturePool = (pool: TexturePool): void => {
  while (pool.bytes > pool.maxBytes && pool.free.length > 0) {
    const oldest = pool.free.shift()!
    pool.bytes -= pooledTextureBytes(pool, oldest)
    pool.all.delete(oldest.texture)
    pool.mipmapped.delete(oldest.texture)
    pool.gl.deleteTexture(oldest.texture)
    pool.stats.evictions += 1
  }
}

export const destroyTexturePool = (pool: TexturePool): void => {
  for (const texture of pool.all) pool.gl.deleteTexture(texture)
  pool.free.length = 0
  pool.all.clear()
  pool.mipmapped.clear()
  pool.bytes = 0
  pool.isDestroyed = true
}
