/*
 * Reads animated texts from the catalogue page by page and hands them on as one flat list in the
 * sidebar's own shape. The paged query travels beside `assets`, so a caller can load more, retry
 * and show progress from the same object. Before the first page arrives `assets` is empty, not
 * undefined.
 */
import type { CatalogItem } from '@kavrix/service-records'

import { useCatalogPages } from '../../catalog/index.ts'

export const animatedTextCollections = [
  { facetValue: 'titles', title: 'assets_sidebar.asset_types.for_titles' },
  { facetValue: 'social-icons', title: 'assets_sidebar.asset_types.social_icons' },
] as const

export type AnimatedTextCollection = (typeof animatedTextCollections)[number]

export type AnimatedTextAsset = {
  id: string
  displayName: string
  fileUrl?: string
  thumbnailPreviewUrl?: string
  videoPreviewUrl?: string
}

export function useAnimatedTextAssets(
  collection: AnimatedTextCollection | undefined,
  limit: number,
) {
  // Without a collection no facet is sent, so the list is not narrowed.
  const facets = collection && [{ facet: 'collection', value: collection.facetValue }]
  const query = useCatalogPages('animated-text', { facets, limit })
  const assets = query.data?.pages.flatMap(({ items }) => items.map(assetOf)) ?? []
  return { ...query, assets }
}

function assetOf({ itemId, name, variant }: CatalogItem): AnimatedTextAsset {
  return {
    id: itemId,
    displayName: name,
    fileUrl: variant.fileUrl ?? undefined,
    thumbnailPreviewUrl: variant.thumbnailUrl ?? undefined,
    videoPreviewUrl: variant.previewUrl ?? undefined,
  }
}
