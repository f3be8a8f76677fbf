/*
 * Describes the backend's stock media answers as zod schemas, with the static types inferred from
 * them: a page of search results, and the media record that an import yields. The asset schema is
 * the element of a page, so one malformed asset makes the parse of its whole page fail.
 */
import { z } from 'zod'

/**
 * A nullable field must still be present: null passes, a missing key does not.
 */
export const stockAssetSchema = z.object({
  id: z.string(),
  provider: z.enum(['PEXELS', 'GIPHY']),
  type: z.enum(['IMAGE', 'VIDEO', 'GIF']),
  previewUrl: z.string(),
  url: z.string(),
  width: z.number().nullable(),
  height: z.number().nullable(),
  title: z.string().nullable(),
  durationMs: z.number().nullable(),
  author: z.object({ name: z.string(), url: z.string().nullable() }).nullable(),
  pageUrl: z.string().nullable(),
})
export type StockAsset = z.infer<typeof stockAssetSchema>

/** The answer of GET "stock/images", "stock/videos" and "stock/gifs". */
export const stockPageSchema = z.object({
  assets: z.array(stockAssetSchema),
  nextPage: z.number().nullable(),
})
export type StockPage = z.infer<typeof stockPageSchema>

/** The media made from a stock asset. */
export const stockImportSchema = z.object({
  mediaId: z.string(),
  name: z.string().nullable(),
  status: z.string(),
  url: z.string().nullable(),
  playable: z.boolean(),
  transcoding: z.object({ status: z.string() }).nullable(),
})
export type StockImport = z.infer<typeof stockImportSchema>
