/*
 * Describes what the service answers about connected networks, the videos of a channel and the
 * imports made from them, and evens out answers that are only partly filled. A page is checked
 * from the inside out: each video passes its own schema and transform before the page fills in a
 * missing list or token. Both import schemas share one set of statuses. The exported types are
 * inferred from the schemas, so they describe values after these transforms, not the raw answers.
 */
import { catch as orElse, z } from 'zod/mini'

import { socialNetworkSchema } from '../accounts/user.ts'
import { nullAsMissing, orMissing, orNull } from '../lenient.ts'

const networkConnectionSchema = z.object({
  network: socialNetworkSchema,
  status: z.enum(['ACTIVE', 'INVALID']),
  name: z.nullish(z.string()),
  displayName: z.nullish(z.string()),
  canImport: z.boolean(),
  canPublish: z.boolean(),
})
export type NetworkConnection = z.infer<typeof networkConnectionSchema>

/** The answer of GET "socials/connections". */
export const networkConnectionsSchema = z.array(networkConnectionSchema)

/**
 * Two names for one value are folded together: `thumbnailUrl` wins over `thumbnail`, and
 * `durationMs` over `duration`, which is taken over without conversion. With `durationMs: null,
 * duration: 5000` the result is 5000, while `durationMs: 0` stays 0, because `??` passes over only
 * null and undefined. The defaults must come after the spread, or a null from the answer would
 * overwrite them.
 */
export const channelVideoSchema = z.pipe(
  z.object({
    id: z.string(),
    title: z.string(),
    kind: orMissing(z.enum(['archive', 'highlight', 'clip', 'video'])),
    thumbnailUrl: z.nullish(z.string()),
    thumbnail: z.nullish(z.string()),
    durationMs: z.nullish(z.number()),
    duration: z.nullish(z.number()),
    publishedAt: nullAsMissing(z.string()),
    importable: z.nullish(z.boolean()),
    notImportableReason: orNull(z.string()),
    isShort: z.nullish(z.boolean()),
  }),
  z.transform(({ thumbnail, duration, ...video }) => ({
    ...video,
    thumbnailUrl: video.thumbnailUrl ?? thumbnail ?? '',
    durationMs: video.durationMs ?? duration ?? 0,
    importable: video.importable ?? true,
    isShort: video.isShort ?? false,
  })),
)
export type ChannelVideo = z.infer<typeof channelVideoSchema>

/** The answer of GET "socials/networks/{network}/videos". */
export const channelVideoPageSchema = z.pipe(
  z.nullable(
    z.object({
      videos: z.nullish(z.array(channelVideoSchema)),
      nextPageToken: z.nullish(z.string()),
    }),
  ),
  z.transform((page) => ({
    videos: page?.videos ?? [],
    nextPageToken: page?.nextPageToken ?? null,
  })),
)
/**
 * A null page parses to no videos and a null token, but one video that fails its schema fails the
 * whole page.
 */
export type ChannelVideoPage = z.infer<typeof channelVideoPageSchema>

const importStatusSchema = z.enum(['DOWNLOADING', 'IMPORTED', 'FAILED'])
const rangeSchema = z.object({ startMs: z.number(), endMs: z.number() })

export const socialImportStartSchema = z.object({
  importId: z.string(),
  mediaId: z.string(),
  status: importStatusSchema,
})
export type SocialImportStart = z.infer<typeof socialImportStartSchema>

/**
 * `mediaId` must be present though it may be null, while `attempt` may be missing but not null.
 */
export const socialImportSchema = z.object({
  id: z.string(),
  network: socialNetworkSchema,
  externalId: z.string(),
  sourceUrl: z.string(),
  status: importStatusSchema,
  percent: z.number(),
  mediaId: z.nullable(z.string()),
  kind: z.nullish(z.string()),
  range: z.nullish(rangeSchema),
  projectId: z.nullish(z.string()),
  attempt: z.optional(z.number()),
  failureCode: z.nullish(z.string()),
  failureReason: z.nullish(z.string()),
  createdAt: z.string(),
})
export type SocialImport = z.infer<typeof socialImportSchema>

export type SocialImportOptions = {
  kind?: string
  projectId?: string
  range?: z.infer<typeof rangeSchema>
}

/** What a refused import says of itself. */
export const socialImportDetailsSchema = orElse(
  z.object({
    retryAfterSeconds: z.optional(z.number()),
    maxDurationMsForFullQuality: z.optional(z.number()),
    durationMs: z.optional(z.number()),
    maxDurationMs: z.optional(z.number()),
    maxConcurrent: z.optional(z.number()),
    title: z.optional(z.string()),
    thumbnailUrl: z.optional(z.string()),
  }),
  {},
)
/**
 * One field of the wrong type empties the whole object: `{ title: 'a', durationMs: '9' }` parses
 * to `{}`, without the title.
 */
export type SocialImportDetails = z.infer<typeof socialImportDetailsSchema>
