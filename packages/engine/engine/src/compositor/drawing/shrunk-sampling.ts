import { generateMipmaps } from '../caches/texture-pool.ts'
import type { Compositor } from '../compositor.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import type { DrawQuadOptions, SourceSampling } from './quad-options.ts'

/** Pooled textures are drawn anew; all others keep their pixels, and so their smaller versions. */
const shrunk = new WeakSet<CompositorTexture>()

/** For a source drawn at less than half its size, where linear sampling skips pixels and flickers. */
export const shrunkSampling = (
  compositor: Compositor,
  source: CompositorTexture,
  { width, height, units = 1, sourceWindow }: DrawQuadOptions & Size,
): SourceSampling | undefined => {
  const ratio = Math.min(
    (source.width * (sourceWindow?.width ?? 1)) / (width * units),
    (source.height * (sourceWindow?.height ?? 1)) / (height * units),
  )
  if (!(ratio > 2) || ratio === Infinity) return undefined
  if (!shrunk.has(source)) generateMipmaps(compositor, source)
  if (!compositor.texturePool.all.has(source.texture)) shrunk.add(source)
  return { lod: Math.log2(ratio) - 1 }
}
