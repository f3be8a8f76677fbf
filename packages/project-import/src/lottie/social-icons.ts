import { LottieLayerTree, type LottieProperty } from '@kavrix/engine/lottie-document'

import { recordOrEmpty, recordsOf, type SavedRecord } from '../saved-values.ts'

const SOCIAL_ICON_PLATFORMS = new Set<unknown>([
  'fb',
  'ig',
  'telegram',
  'tt',
  'tw',
  'w',
  'web',
  'x',
  'yt',
])

/**
 * Choosing another platform swapped the layers of an animation's icon asset. Tells whether a saved
 * property belongs to such a layer: one that the icon lacks, but whose like it has.
 */
export function isSocialIconProperty(
  animation: unknown,
  { path, type }: Pick<LottieProperty, 'path' | 'type'>,
  icon: string | undefined,
): boolean {
  if (!SOCIAL_ICON_PLATFORMS.has(icon)) return false
  const document = recordOrEmpty(animation)
  const assets = recordsOf(document.assets)
  const iconAsset = assets.find(({ id }) => typeof id === 'string' && id.includes('icon'))
  if (!iconAsset) return false
  const [layerName, ...rest] = pathInside(iconAsset, path.split('/'), document.layers, assets) ?? []
  const { layers } = iconAsset
  if (layerName === undefined || recordsOf(layers).some(({ nm }) => nm === layerName)) return false
  const { properties } = LottieLayerTree.generatePropertiesFromLottie({ ...document, layers })
  return properties.some(
    (own) => own.type === type && own.path.split('/').slice(1).join('/') === rest.join('/'),
  )
}

/** What is left of a path once it has led through precompositions into the given asset. */
function pathInside(
  target: SavedRecord,
  names: readonly string[],
  topLayers: unknown,
  assets: readonly SavedRecord[],
): string[] | undefined {
  let layers = topLayers
  for (const [index, name] of names.entries()) {
    const refId = recordsOf(layers).find(({ nm }) => nm === name)?.refId
    const asset = refId === undefined ? undefined : assets.find(({ id }) => id === refId)
    if (!asset) return undefined
    if (asset === target) return names.slice(index + 1)
    layers = asset.layers
  }
  return undefined
}
