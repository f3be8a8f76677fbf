import type { Compositor } from '../compositor.ts'
import { clearTexture } from '../drawing/targets.ts'
import type { CompositorTexture, Size } from '../gl/textures.ts'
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

/** Drawn once a pass however often it is asked for, and released when the pass ends. */
export const requestComposite = <Metadata>(
  compositor: Compositor,
  key: string,
  produce: () => CompositeSource<Metadata>,
): DescribedTexture<Metadata> => {
  const { textCache } = compositor
  requireActivePass(textCache, 'Composite')
  const drawn = textCache.composites.get(key)
  if (drawn) return drawn as DescribedTexture<Metadata>
  const source = produce()
  requirePixelSize(source, 'Composite')
  const handle = renderComposite(compositor, source.width, source.height, source.render)
  const composite = { handle, metadata: source.metadata }
  textCache.composites.set(key, composite)
  return composite
}

export const releaseComposites = ({ textCache, texturePool }: Compositor): void => {
  for (const { handle } of textCache.composites.values()) releaseTexture(texturePool, handle)
  textCache.composites.clear()
}
