import { z } from 'zod/mini'

export const TRANSCRIPT_STATUSES = ['NONE', 'PENDING', 'SUBMITTED', 'COMPLETED', 'FAILED'] as const
export const transcriptStatusSchema = z.enum(TRANSCRIPT_STATUSES)

export const mediaTranscriptSchema = z.object({
  mediaId: z.string(),
  contentHash: z.nullish(z.string()),
  mediaUrl: z.nullish(z.string()),
  playbackUrl: z.nullish(z.string()),
  status: transcriptStatusSchema,
  language: z.nullish(z.string()),
  failureReason: z.nullish(z.string()),
  /** Where the words are. */
  url: z.nullish(z.string()),
  expiresAt: z.nullish(z.string()),
})
export type MediaTranscript = z.infer<typeof mediaTranscriptSchema>
