/*
 * Describes linked social networks, the videos on their channels and the imports of those videos.
 * Channel videos are read leniently and brought to one shape, because their optional fields come
 * under differing names or not at all. Connections and imports are strict about network and
 * status, so an unknown value there fails the parse.
 */
import { z } from 'zod'

import { nullAsMissing, orMissing, orNull } from './lenient.ts'
import { socialNetworkSchema } from './user.ts'

/**
 * The status and the two permissions are separate fields, and nothing here ties them together: an
 * INVALID connection may still say that it can import.
 */
export const networkConnectionSchema = z.object({
  network: socialNetworkSchema,
  status: z.enum(['ACTIVE', 'INVALID']),
  name: z.string().nullish(),
  displayName: z.string().nullish(),
  canImport: z.boolean(),
  canPublish: z.boolean(),
})
export type NetworkConnection = z.infer<typeof networkConnectionSchema>

/**
 * Two names are accepted for the picture and for the length, and the transform keeps one of each.
 * `??` passes over just null and missing values, so a `durationMs` of 0 wins over a `duration` of
 * 5000. `duration` is taken over unconverted, so it has to be in milliseconds. A video that
 * doesn't say whether it can be imported counts as importable.
 */
export const channelVideoSchema = z
  .object({
    id: z.string(),
    title: z.string(),
    kind: orMissing(z.enum(['archive', 'highlight', 'clip', 'video'])),
    thumbnailUrl: z.string().nullish(),
    thumbnail: z.string().nullish(),
    durationMs: z.number().nullish(),
    duration: z.number().nullish(),
    publishedAt: nullAsMissing(z.string()),
    importable: z.boolean().nullish(),
    notImportableReason: orNull(z.string()),
    isShort: z.boolean().nullish(),
  })
  .transform(({ thumbnail, duration, ...video }) => ({
    ...video,
    thumbnailUrl: video.thumbnailUrl ?? thumbnail ?? '',
    durationMs: video.durationMs ?? duration ?? 0,
    importable: video.importable ?? true,
    isShort: video.isShort ?? false,
  }))
export type ChannelVideo = z.infer<typeof channelVideoSchema>

/** The answer of GET "socials/networks/{network}/videos". */
export const channelVideoPageSchema = z
  .object({
    videos: z.array(channelVideoSchema).nullish(),
    nextPageToken: z.string().nullish(),
  })
  .nullable()
  .transform((page) => ({
    videos: page?.videos ?? [],
    nextPageToken: page?.nextPageToken ?? null,
  }))
export type ChannelVideoPage = z.infer<typeof channelVideoPageSchema>

const importStatusSchema = z.enum(['DOWNLOADING', 'IMPORTED', 'FAILED'])
/**
 * Checks just that both are numbers; a start after the end passes.
 */
const rangeSchema = z.object({ startMs: z.number(), endMs: z.number() })

/**
 * The start names its id `importId`, while the full record below calls its own `id`. Here
 * `mediaId` is required, but in the full record it may be null.
 */
export const socialImportStartSchema = z.object({
  importId: z.string(),
  mediaId: z.string(),
  status: importStatusSchema,
})
export type SocialImportStart = z.infer<typeof socialImportStartSchema>

export const socialImportSchema = z.object({
  id: z.string(),
  network: socialNetworkSchema,
  externalId: z.string(),
  sourceUrl: z.string(),
  status: importStatusSchema,
  percent: z.number(),
  mediaId: z.string().nullable(),
  kind: z.string().nullish(),
  range: rangeSchema.nullish(),
  projectId: z.string().nullish(),
  attempt: z.number().optional(),
  failureCode: z.string().nullish(),
  failureReason: z.string().nullish(),
  createdAt: z.string(),
})
export type SocialImport = z.infer<typeof socialImportSchema>

export type SocialImportOptions = {
  kind?: string
  projectId?: string
  range?: z.infer<typeof rangeSchema>
}

/** What a refused import says of itself. */
export const socialImportDetailsSchema = z
  .object({
    retryAfterSeconds: z.number().optional(),
    maxDurationMsForFullQuality: z.number().optional(),
    durationMs: z.number().optional(),
    maxDurationMs: z.number().optional(),
    maxConcurrent: z.number().optional(),
    title: z.string().optional(),
    thumbnailUrl: z.string().optional(),
  })
  .catch({})
export type SocialImportDetails = z.infer<typeof socialImportDetailsSchema>
