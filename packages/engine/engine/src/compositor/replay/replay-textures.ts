/*
 * Supplies compositor textures for the base textures of one display tree while it is replayed. The
 * texts of the tree are collected first, so that a base texture can be traced back to the text
 * that draws into it. Such a text goes through the raster cache, while other images are uploaded
 * into textures borrowed from the pool. Results are remembered by base texture, and the borrowed
 * ones must be released after the last draw.
 */
import {
  ALPHA_MODES,
  Container,
  MIPMAP_MODES,
  SCALE_MODES,
  Text,
  WRAP_MODES,
} from '../../scene-graph/index.ts'
import type { BaseTexture, DisplayObject } from '../../scene-graph/index.ts'
import { requestRaster } from '../caches/rasters.ts'
import { acquireTexture, generateMipmaps, releaseTexture } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import type { SceneBatchOptions } from '../drawing/draw-scene-batch.ts'
import type { CompositorTexture } from '../gl/textures.ts'
import { uploadImage } from '../gl/upload.ts'
import { DisplayTreeReplayError, typeNameOf } from './replay-error.ts'

export type TextKeyOf = (text: Text) => string

type SampledTexture = Required<Pick<SceneBatchOptions, 'texture' | 'sampling' | 'wrap'>>

/** The compositor's textures for those of one display tree, for the time of its replay. */
export type ReplayTextures = {
  /** Redraws the text that a texture shows, if it shows one that has changed. */
  refresh(base: BaseTexture): void
  take(base: BaseTexture): SampledTexture
  release(): void
}

/**
 * One map is handed down through the recursion. Hidden texts are collected too, since a sprite
 * elsewhere in the tree may show their texture.
 */
const textsOf = (node: DisplayObject, found = new Map<BaseTexture, Text>()) => {
  if (node instanceof Text) found.set(node.texture.baseTexture, node)
  if (node instanceof Container) for (const child of node.children) textsOf(child, found)
  return found
}

const samplingOf = (base: BaseTexture): Omit<SampledTexture, 'texture'> => {
  const { scaleMode, wrapMode, mipmap, isPowerOfTwo } = base
  if (scaleMode !== SCALE_MODES.LINEAR) {
    throw new DisplayTreeReplayError(`texture scale mode ${scaleMode}`)
  }
  if (wrapMode !== WRAP_MODES.REPEAT && wrapMode !== WRAP_MODES.CLAMP) {
    throw new DisplayTreeReplayError(`texture wrap mode ${wrapMode}`)
  }
  // In POW2 mode a 64 by 64 image has mipmaps and a 64 by 60 one has not; in the modes other than
  // OFF the size does not matter.
  const hasMipmaps = mipmap === MIPMAP_MODES.POW2 ? isPowerOfTwo : mipmap !== MIPMAP_MODES.OFF
  return {
    sampling: hasMipmaps ? 'mipmap' : 'linear',
    wrap: wrapMode === WRAP_MODES.REPEAT ? 'repeat' : 'clamp',
  }
}

const pixelsOf = ({ resource }: BaseTexture): TexImageSource => {
  const source = (resource as { source?: TexImageSource } | null)?.source
  // Of the possible sources, a VideoFrame is the one with a displayWidth; it is refused like a
  // resource without a source.
  if (source && !('displayWidth' in source)) return source
  throw new DisplayTreeReplayError(
    `texture without pixels (${resource ? typeNameOf(resource) : 'none'})`,
  )
}

export const createReplayTextures = (
  compositor: Compositor,
  root: DisplayObject,
  textKeyOf: TextKeyOf,
): ReplayTextures => {
  const texts = textsOf(root)
  const taken = new Map<BaseTexture, SampledTexture>()
  const owned: CompositorTexture[] = []

  const rasterOf = (text: Text, mipmaps: boolean): CompositorTexture => {
    // Has to come before the canvas is measured, because redrawing can change its size.
    text.updateText(true)
    const { canvas, style } = text
    const { width, height } = canvas
    const metadata = { width, height, padding: style.trim ? 0 : style.padding }
    const image = canvas as TexImageSource
    const { handle } = requestRaster(compositor, textKeyOf(text), () => ({
      width,
      height,
      image,
      metadata,
      mipmaps,
    }))
    // Rasters without room in the cache share a texture: an earlier one has just been overwritten.
    for (const [base, { texture }] of taken) {
      // The forgotten text is rastered again when it is next taken, as when texts A and B are
      // followed by a sprite showing A. A Map allows entries to be deleted while it is iterated.
      if (texture.texture === handle.texture) taken.delete(base)
    }
    return handle
  }

  const uploadOf = (base: BaseTexture, mipmaps: boolean): CompositorTexture => {
    // Comes before the texture is acquired, so a refusal here borrows nothing.
    const pixels = pixelsOf(base)
    const { realWidth: width, realHeight: height } = base
    const texture = acquireTexture(compositor.texturePool, width, height)
    // Noted before the upload, so that release returns the texture even if the upload throws.
    owned.push(texture)
    // UNPACK marks straight pixels that are to be multiplied by their alpha on upload; the vertex
    // colours are premultiplied too.
    const premultiply = base.alphaMode === ALPHA_MODES.UNPACK
    uploadImage(compositor, texture, pixels, width, height, false, premultiply)
    if (mipmaps) generateMipmaps(compositor, texture)
    return texture
  }

  return {
    refresh: (base) => texts.get(base)?.updateText(true),
    take(base) {
      const known = taken.get(base)
      if (known) return known
      if (base.alphaMode === ALPHA_MODES.NPM) {
        throw new DisplayTreeReplayError('straight-alpha texture')
      }
      const sampling = samplingOf(base)
      const mipmaps = sampling.sampling === 'mipmap'
      const text = texts.get(base)
      const texture = text ? rasterOf(text, mipmaps) : uploadOf(base, mipmaps)
      const sampled = { ...sampling, texture }
      taken.set(base, sampled)
      return sampled
    },
    release() {
      // Emptying the list means that a second call returns nothing twice. Rasters are not in it,
      // as they belong to the cache.
      for (const texture of owned.splice(0)) releaseTexture(compositor.texturePool, texture)
    },
  }
}
