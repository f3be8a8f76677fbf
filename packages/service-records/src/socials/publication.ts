import { z } from 'zod/mini'

import { nullAsMissing } from '../lenient.ts'

export const PUBLICATION_PLATFORMS = [
  'TIKTOK',
  'YOUTUBE_SHORTS',
  'YOUTUBE_VIDEOS',
  'INSTAGRAM_REEL',
  'INSTAGRAM_STORY',
] as const
export const publicationPlatformSchema = z.enum(PUBLICATION_PLATFORMS)
export type PublicationPlatform = z.infer<typeof publicationPlatformSchema>

export const PUBLICATION_STATUSES = [
  'PENDING',
  'PUBLISHING',
  'SUCCEEDED',
  'FAILED',
  'CANCELLED',
] as const
export const publicationStatusSchema = z.enum(PUBLICATION_STATUSES)
export type PublicationStatus = z.infer<typeof publicationStatusSchema>

const textOrMissing = nullAsMissing(z.string())

export const publicationSchema = z.object({
  id: z.string(),
  title: textOrMissing,
  visibility: textOrMissing,
  thumbnailPreview: textOrMissing,
  status: publicationStatusSchema,
  platform: publicationPlatformSchema,
  scheduleAt: z.string(),
})
export type Publication = z.infer<typeof publicationSchema>

export const publicationDetailSchema = z.extend(publicationSchema, {
  accountName: textOrMissing,
  description: textOrMissing,
  videoUrl: textOrMissing,
  failedReason: textOrMissing,
})
export type PublicationDetail = z.infer<typeof publicationDetailSchema>

/** The answer of GET "socials/publications". */
export const scheduledPublicationsSchema = z.object({
  schedulePublications: z.array(publicationSchema),
})

export const publicationLimitsSchema = z.object({
  platform: publicationPlatformSchema,
  postsInWindow: z.number(),
  limit: z.number(),
  exceeded: z.boolean(),
  blocking: z.boolean(),
  nextAvailableAt: z.string(),
})
export type PublicationLimits = z.infer<typeof publicationLimitsSchema>

const republishablePublicationSchema = z.object({
  id: z.string(),
  originId: z.nullable(z.string()),
  platform: publicationPlatformSchema,
  title: z.string(),
  thumbnailPreview: z.nullish(z.string()),
  scheduleAt: z.nullish(z.string()),
  failedAt: z.nullable(z.string()),
  failedReason: z.nullable(z.string()),
  failedMessage: z.nullish(z.string()),
})
export type RepublishablePublication = z.infer<typeof republishablePublicationSchema>

/** The answer of GET "socials/publications/republishable". */
export const republishablePublicationsSchema = z.object({
  publications: z.array(republishablePublicationSchema),
})

const publishedPublicationRefSchema = z.object({
  id: z.string(),
  platform: publicationPlatformSchema,
  status: publicationStatusSchema,
  scheduleAt: z.string(),
})
export type PublishedPublicationRef = z.infer<typeof publishedPublicationRefSchema>

/** The answer of POST "socials/publications". */
export const publishedPublicationsSchema = z.object({
  publications: z.array(publishedPublicationRefSchema),
})
