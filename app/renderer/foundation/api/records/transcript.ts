/*
 * Holds the transcript states and the zod schemas for one media's transcript and for a project's
 * list of them.
 */
import { z } from 'zod'

/**
 * The const tuple keeps the literal strings, so a state added here widens both the run-time check
 * and the inferred type.
 */
export const TRANSCRIPT_STATUSES = ['NONE', 'PENDING', 'SUBMITTED', 'COMPLETED', 'FAILED'] as const
export const transcriptStatusSchema = z.enum(TRANSCRIPT_STATUSES)

export const mediaTranscriptSchema = z.object({
  mediaId: z.string(),
  contentHash: z.string().nullish(),
  mediaUrl: z.string().nullish(),
  playbackUrl: z.string().nullish(),
  status: transcriptStatusSchema,
  language: z.string().nullish(),
  failureReason: z.string().nullish(),
  /** Where the words are. */
  url: z.string().nullish(),
  expiresAt: z.string().nullish(),
})
export type MediaTranscript = z.infer<typeof mediaTranscriptSchema>

/** The answer of GET "projects/{projectId}/transcripts". */
export const projectTranscriptsSchema = z.object({ transcripts: z.array(mediaTranscriptSchema) })
