/*
 * Reads the highlights found in one media item and evens out gaps in the answer, so that screens
 * meet null or an empty list instead of missing values. Unknown origins and statuses fall back to
 * a default, but a moment without its id or times fails the whole answer.
 */
import { z } from 'zod'

import { orNull } from './lenient.ts'

/** The longest moment a person may pick. */
export const MAX_MOMENT_MS = 180_000

/**
 * Uses `||`, so empty text becomes null too. The score below uses `??` instead, because a score of
 * 0 must stay 0.
 */
const textOrNull = z
  .string()
  .nullish()
  .transform((text) => text || null)

const highlightMomentSchema = z.object({
  momentId: z.string(),
  origin: z.enum(['AUTO', 'CUSTOM']).catch('AUTO'),
  startMs: z.number(),
  endMs: z.number(),
  score: z
    .number()
    .nullish()
    .transform((score) => score ?? null),
  label: textOrNull,
  title: textOrNull,
  hook: textOrNull,
  payoff: textOrNull,
  why: textOrNull,
})
export type HighlightMoment = z.infer<typeof highlightMomentSchema>

/** The highlights of one source media, as the service answers them and as screens read them. */
export const highlightMomentsSchema = z
  .object({
    highlightId: z.string(),
    mediaId: z.string(),
    status: z.enum(['FINDING', 'READY', 'FAILED']).catch('FINDING'),
    failureReason: orNull(z.enum(['PREPARATION_FAILED', 'NO_MOMENTS', 'NOT_STARTED'])),
    archetype: orNull(
      z.enum([
        'talking_head',
        'podcast',
        'stream_gaming',
        'tutorial_screen',
        'vlog_travel',
        'challenge_short',
        'other',
      ]),
    ),
    moments: z
      .array(highlightMomentSchema)
      .nullish()
      .transform((moments) => moments ?? []),
  })
  .transform(({ highlightId, ...highlights }) => ({ id: highlightId, ...highlights }))
export type HighlightMoments = z.infer<typeof highlightMomentsSchema>

/**
 * A plain type without checks: neither the order of the times nor `MAX_MOMENT_MS` is enforced
 * here.
 */
export type NewMoment = { startMs: number; endMs: number; title?: string }
