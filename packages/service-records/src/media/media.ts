import { z } from 'zod/mini'

export const CONTENT_KINDS = ['VIDEO', 'IMAGE', 'GIF', 'AUDIO', 'DOCUMENT'] as const
export const contentKindSchema = z.enum(CONTENT_KINDS)
export type ContentKind = z.infer<typeof contentKindSchema>

export const mediaTranscodingSchema = z.object({
  status: z.enum(['QUEUED', 'COMPLETED', 'FAILED']),
  reason: z.nullable(z.string()),
  attempt: z.int(),
})
export type MediaTranscoding = z.infer<typeof mediaTranscodingSchema>

export const mediaRecordSchema = z.object({
  mediaId: z.string(),
  /** "READY" once stored, "PENDING_UPLOAD" while bytes are missing, "DELETED" after deletion. */
  status: z.string(),
  name: z.nullable(z.string()),
  fileName: z.string(),
  contentType: z.nullable(z.string()),
  contentKind: contentKindSchema,
  sizeBytes: z.number(),
  contentHash: z.nullable(z.string()),
  durationMs: z.nullable(z.number()),
  width: z.nullable(z.number()),
  height: z.nullable(z.number()),
  fps: z.nullable(z.number()),
  hasAudio: z.nullable(z.boolean()),
  url: z.nullable(z.string()),
  playback: z.nullable(
    z.object({
      url: z.string(),
      posterUrl: z.nullish(z.string()),
      waveformUrl: z.nullish(z.string()),
    }),
  ),
  playable: z.boolean(),
  posterUrl: z.nullable(z.string()),
  transcoding: z.nullable(mediaTranscodingSchema),
  kind: z.nullable(z.string()),
  import: z.nullable(
    z.object({
      importId: z.nullish(z.string()),
      status: z.string(),
      percent: z.nullish(z.number()),
      code: z.nullish(z.string()),
    }),
  ),
  handoffId: z.nullable(z.string()),
  projectIds: z.nullable(z.array(z.string())),
  createdAt: z.nullable(z.string()),
})
export type MediaRecord = z.infer<typeof mediaRecordSchema>

/** A signed request that is replayed to bring bytes into storage. */
export const uploadTargetSchema = z.object({
  url: z.string(),
  method: z.string(),
  headers: z.record(z.string(), z.string()),
  expiresAt: z.string(),
  issuedAt: z.optional(z.string()),
})
export type UploadTarget = z.infer<typeof uploadTargetSchema>

export type UploadRegistration = {
  fileName: string
  contentType: string
  sizeBytes: number
  contentHash: string
  probe: {
    durationMs: number | null
    width: number | null
    height: number | null
    fps: null
    hasAudio: boolean | null
  } | null
  handoffId?: string
}

/** The answer of POST "media/uploads". */
export const uploadsAnswerSchema = z.object({
  files: z.array(
    z.object({
      media: mediaRecordSchema,
      alreadyUploaded: z.boolean(),
      upload: z.nullish(uploadTargetSchema),
      sidecars: z.optional(z.unknown()),
    }),
  ),
})
export type UploadsAnswer = z.infer<typeof uploadsAnswerSchema>

export type UploadTicket =
  | { alreadyUploaded: true; media: MediaRecord }
  | { alreadyUploaded: false; media: MediaRecord; upload: UploadTarget; sidecars: unknown }

export const mediaLibraryPageSchema = z.object({
  media: z.array(mediaRecordSchema),
  nextCursor: z.nullish(z.string()),
})
export type MediaLibraryPage = { media: MediaRecord[]; nextCursor: string | null }

export const mediaHandoffSchema = z.object({
  handoffId: z.string(),
  /** What the other device is given to send its media here. */
  code: z.string(),
  expiresAt: z.string(),
})
export type MediaHandoff = z.infer<typeof mediaHandoffSchema>

/** The answer of POST "media/resolve", by storage path. */
export const signedMediaUrlsSchema = z.record(
  z.string(),
  z.object({ url: z.string(), expiresAt: z.string() }),
)
export type SignedMediaUrls = z.infer<typeof signedMediaUrlsSchema>
export type SignedMediaUrl = SignedMediaUrls[string]
