/*
 * Describes media from registration to playback. A client registers files and gets for each a
 * record and, if bytes are still needed, a signed upload target; stored media is then listed page
 * by page, and storage paths are exchanged for signed URLs that expire. The schemas check the
 * service's answers, while the plain types describe what the client sends or works with after
 * tidying an answer.
 */
import { z } from 'zod'

/**
 * `as const` keeps the literal values, from which both the schema and the `ContentKind` type are
 * derived.
 */
export const CONTENT_KINDS = ['VIDEO', 'IMAGE', 'GIF', 'AUDIO', 'DOCUMENT'] as const
export const contentKindSchema = z.enum(CONTENT_KINDS)
export type ContentKind = z.infer<typeof contentKindSchema>

export const mediaTranscodingSchema = z.object({
  status: z.enum(['QUEUED', 'COMPLETED', 'FAILED']),
  reason: z.string().nullable(),
  attempt: z.int(),
})
export type MediaTranscoding = z.infer<typeof mediaTranscodingSchema>

/**
 * Nullable fields must be present, if only as null. The kind is strict while the status is free
 * text, so an unknown kind fails the record, and with it the page or upload answer that holds it.
 */
export const mediaRecordSchema = z.object({
  mediaId: z.string(),
  /** "READY" once stored, "PENDING_UPLOAD" while bytes are missing, "DELETED" after deletion. */
  status: z.string(),
  name: z.string().nullable(),
  fileName: z.string(),
  contentType: z.string().nullable(),
  contentKind: contentKindSchema,
  sizeBytes: z.number(),
  contentHash: z.string().nullable(),
  durationMs: z.number().nullable(),
  width: z.number().nullable(),
  height: z.number().nullable(),
  fps: z.number().nullable(),
  hasAudio: z.boolean().nullable(),
  url: z.string().nullable(),
  playback: z
    .object({
      url: z.string(),
      posterUrl: z.string().nullish(),
      waveformUrl: z.string().nullish(),
    })
    .nullable(),
  playable: z.boolean(),
  posterUrl: z.string().nullable(),
  transcoding: mediaTranscodingSchema.nullable(),
  kind: z.string().nullable(),
  import: z
    .object({
      importId: z.string().nullish(),
      status: z.string(),
      percent: z.number().nullish(),
      code: z.string().nullish(),
    })
    .nullable(),
  handoffId: z.string().nullable(),
  projectIds: z.array(z.string()).nullable(),
  createdAt: z.string().nullable(),
})
export type MediaRecord = z.infer<typeof mediaRecordSchema>

/** A signed request that is replayed to bring bytes into storage. */
export const uploadTargetSchema = z.object({
  url: z.string(),
  method: z.string(),
  headers: z.record(z.string(), z.string()),
  expiresAt: z.string(),
  issuedAt: z.string().optional(),
})
export type UploadTarget = z.infer<typeof uploadTargetSchema>

export type UploadRegistration = {
  fileName: string
  contentType: string
  sizeBytes: number
  contentHash: string
  /**
   * `probe` is null when nothing was measured. Within it `fps` can only be null, so a client can't
   * send a frame rate.
   */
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
      upload: uploadTargetSchema.nullish(),
      sidecars: z.unknown().optional(),
    }),
  ),
})
export type UploadsAnswer = z.infer<typeof uploadsAnswerSchema>

/**
 * Checking `alreadyUploaded` tells whether there is an `upload` to use. The answer above is looser
 * and lets the target be missing even when bytes are needed, so whoever builds a ticket must
 * settle that case first.
 */
export type UploadTicket =
  | { alreadyUploaded: true; media: MediaRecord }
  | { alreadyUploaded: false; media: MediaRecord; upload: UploadTarget; sidecars: unknown }

export const mediaLibraryPageSchema = z.object({
  media: z.array(mediaRecordSchema),
  nextCursor: z.string().nullish(),
})
/**
 * Narrower than the schema, which also accepts a missing cursor: a missing one has to be turned
 * into null before a page has this type.
 */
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
