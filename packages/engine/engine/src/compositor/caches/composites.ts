import type { Compositor } from '../compositor.ts'
import { clearTexture } from '../drawing/targets.ts'
import { textureBytes } from '../gl/textures.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
import { fontFacesGeneration } from './font-generation.ts'
import { requireActivePass, requirePixelSize } from './texture-cache.ts'
import type { DescribedTexture } from './texture-cache.ts'
import { acquireFilledTexture, releaseTexture } from './texture-pool.ts'

export type CompositeSource<Metadata> = Size & {
  render: (target: CompositorTexture) => void
  metadata: Metadata
}

/** A pooled texture, cleared and drawn into; the caller releases it. */
export const renderComposite = (
  compositor: Compositor,
  width: number,
  height: number,
  render: (target: CompositorTexture) => void,
): CompositorTexture =>
  acquireFilledTexture(compositor.texturePool, width, height, (target) => {
    clearTexture(compositor, target)
    render(target)
  })

/** Kept while every pass that shows any composite asks for it again. */
export const requestComposite = <Metadata>(
  compositor: Compositor,
  key: string,
  produce: () => CompositeSource<Metadata>,
): DescribedTexture<Metadata> => {
  const { textCache } = compositor
  requireActivePass(textCache, 'Composite')
  const cacheKey = `${fontFacesGeneration()} ${key}`
  const drawn = textCache.composites.get(cacheKey)
  if (drawn) {
    drawn.lastUsedPass = textCache.pass
    return drawn as DescribedTexture<Metadata>
  }
  const source = produce()
  requirePixelSize(source, 'Composite')
  const handle = renderComposite(compositor, source.width, source.height, source.render)
  const composite = { handle, metadata: source.metadata, lastUsedPass: textCache.pass }
  textCache.composites.set(cacheKey, composite)
  return composite
}

/** A text at rest is the same in the next frame. Of a great many, only the first ones stay. */
export const releaseIdleComposites = ({ textCache, texturePool }: Compositor): void => {
  const { composites, pass, maxBytes } = textCache
  // A pass may have had nothing to draw, as when a preview shows each frame twice.
  if (![...composites.values()].some(({ lastUsedPass }) => lastUsedPass === pass)) return
  let keptBytes = 0
  for (const [key, { handle, lastUsedPass }] of composites) {
    const bytes = textureBytes(handle)
    if (lastUsedPass === pass && keptBytes + bytes <= maxBytes) keptBytes += bytes
    else {
      composites.delete(key)
      releaseTexture(texturePool, handle)
    }
  }
}
