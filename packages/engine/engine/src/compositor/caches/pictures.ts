/*
 * Gives the texture for a still picture, from a cache with a byte budget where possible. A request
 * is answered by an existing texture, by a cached one, by a new cache entry, or, when the pass
 * already fills the budget, by a pooled texture that the caller owns.
 */
import type { Compositor } from '../compositor.ts'
import { checkTextureSize, createTexture, textureBytes } from '../gl/textures.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import { uploadImage } from '../gl/upload.ts'
import { evict, idleEntriesOf, requireActivePass, takeCached } from './texture-cache.ts'
import { acquireFilledTexture } from './texture-pool.ts'

export type PictureRequest =
  | { copy: { handle: CompositorTexture } }
  | (Size & { key: string; pixels: () => TexImageSource; premultiply: boolean })

/** An owned texture goes back to the pool once it is drawn. */
export type PictureTexture = { handle: CompositorTexture; owned: boolean }

/**
 * Evicts idle entries one at a time and stops as soon as the new bytes fit. On false the idle ones
 * are already gone.
 */
const makeRoom = ({ gl, pictures, textCache }: Compositor, bytes: number): boolean => {
  const fits = (): boolean => pictures.bytes + bytes <= pictures.maxBytes
  if (fits()) return true
  for (const [key] of idleEntriesOf(pictures, textCache.pass)) {
    evict(gl, pictures, key)
    if (fits()) return true
  }
  return false
}

export const requestPicture = (compositor: Compositor, request: PictureRequest): PictureTexture => {
  const { gl, pictures, textCache, texturePool } = compositor
  requireActivePass(textCache, 'Picture')
  if ('copy' in request) return { handle: request.copy.handle, owned: false }
  // The key alone decides a hit, so it must change whenever the pixels, the size or the
  // premultiplication do.
  const cached = takeCached(pictures, request.key, textCache.pass)
  if (cached) return { handle: cached.handle, owned: false }

  checkTextureSize(gl, request)
  const { width, height, premultiply } = request
  // Pixels are asked for only here, so a hit costs no decoding.
  const upload = (texture: CompositorTexture): void =>
    uploadImage(compositor, texture, request.pixels(), width, height, false, premultiply)
  const bytes = textureBytes(request)
  if (!makeRoom(compositor, bytes)) {
    pictures.stats.overflows += 1
    return { handle: acquireFilledTexture(texturePool, width, height, upload), owned: true }
  }
  const handle = createTexture(gl, width, height)
  try {
    upload(handle)
  } catch (error) {
    // The texture is not in the cache yet, so nothing else would free it.
    gl.deleteTexture(handle.texture)
    throw error
  }
  // Entered only after a successful upload, together with its bytes, so that the total matches the
  // entries.
  pictures.entries.set(request.key, { handle, bytes, lastUsedPass: textCache.pass })
  pictures.bytes += bytes
  return { handle, owned: false }
}
