/*
 * Flattens catalogue items into the records that background tiles show. An item for 'any' format
 * takes on the requested one, so asking for 16:9 labels it 16:9.
 */
import { useCatalogItems } from './catalog-queries.ts'

export type MotionBackground = {
  id: string
  fileUrl: string
  displayName: string
  format: string | undefined
  group: string | undefined
  thumbnailPreviewUrl?: string
}

export function useMotionBackgrounds(format = '1:1') {
  return useCatalogItems('motion-background', {
    format,
    select: (items) =>
      items.flatMap(({ itemId, name, variant, facets }): MotionBackground | [] => {
        // Without a file there is nothing to import; the empty array drops the item.
        if (!variant.fileUrl) return []
        return {
          id: itemId,
          fileUrl: variant.fileUrl,
          displayName: name,
          format: variant.format === 'any' ? format : (variant.format ?? undefined),
          group: facets.group?.[0],
          ...(variant.thumbnailUrl && { thumbnailPreviewUrl: variant.thumbnailUrl }),
        }
      }),
  })
}
