import { z } from 'zod/mini'

export const stockAssetSchema = z.object({
  id: z.string(),
  provider: z.enum(['PEXELS', 'GIPHY']),
  type: z.enum(['IMAGE', 'VIDEO', 'GIF']),
  previewUrl: z.string(),
  url: z.string(),
  width: z.nullable(z.number()),
  height: z.nullable(z.number()),
  title: z.nullable(z.string()),
  durationMs: z.nullable(z.number()),
  author: z.nullable(z.object({ name: z.string(), url: z.nullable(z.string()) })),
  pageUrl: z.nullable(z.string()),
})
export type StockAsset = z.infer<typeof stockAssetSchema>

/** The answer of GET "stock/images", "stock/videos" and "stock/gifs". */
export const stockPageSchema = z.object({
  assets: z.array(stockAssetSchema),
  nextPage: z.nullable(z.number()),
})
export type StockPage = z.infer<typeof stockPageSchema>

/** The media made from a stock asset. */
export const stockImportSchema = z.object({
  mediaId: z.string(),
  name: z.nullable(z.string()),
  status: z.string(),
  url: z.nullable(z.string()),
  playable: z.boolean(),
  transcoding: z.nullable(z.object({ status: z.string() })),
})
export type StockImport = z.infer<typeof stockImportSchema>
