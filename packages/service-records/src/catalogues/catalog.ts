import { z } from 'zod/mini'

export const catalogItemSchema = z.object({
  itemId: z.string(),
  name: z.string(),
  /** What the kind of item keeps: a caption style under "style", a palette under "slots". */
  payload: z.record(z.string(), z.unknown()),
  variant: z.object({
    format: z.nullish(z.string()),
    fileType: z.nullish(z.string()),
    fileUrl: z.nullish(z.string()),
    thumbnailUrl: z.nullish(z.string()),
    previewUrl: z.nullish(z.string()),
  }),
  durationMs: z.nullish(z.number()),
  facets: z.record(z.string(), z.array(z.string())),
  createdAt: z.string(),
})
export type CatalogItem = z.infer<typeof catalogItemSchema>

/** The answer of GET "catalog/{kind}". */
export const catalogPageSchema = z.object({
  items: z.array(catalogItemSchema),
  nextCursor: z.nullable(z.string()),
})
export type CatalogPage = z.infer<typeof catalogPageSchema>

export type CatalogQuery = {
  format?: string
  facets?: { facet: string; value: string }[]
  search?: string
  cursor?: string
  limit?: number
}

export type PublicCaptionStyle = {
  id: number
  name: string
  data: unknown
  previewUrl: string
  createdAt: string
}

export type PalettePreset = {
  id: string
  group: string
  palette: string
  /** Colours by slot number, ascending. */
  colors: Map<number, string>
}

export function publicCaptionStyleOf(item: CatalogItem): PublicCaptionStyle {
  return {
    id: Number(item.itemId),
    name: item.name,
    data: item.payload.style,
    previewUrl: item.variant.previewUrl ?? '',
    createdAt: item.createdAt,
  }
}

export function palettePresetOf(item: CatalogItem): PalettePreset {
  const slots = Object.entries(item.payload.slots ?? {})
  const filled = slots.filter(
    (slot): slot is [string, string] => typeof slot[1] === 'string' && slot[1] !== '',
  )
  return {
    id: item.itemId,
    group: item.facets.group?.[0] ?? '',
    palette: item.name,
    colors: new Map(
      filled
        .map(([slot, color]): [number, string] => [Number(slot), color])
        .sort(([left], [right]) => left - right),
    ),
  }
}
