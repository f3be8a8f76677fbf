import { catch as orElse, z } from 'zod/mini'

import { orNull } from '../lenient.ts'

/** The longest moment a person may pick. */
export const MAX_MOMENT_MS = 180_000

const textOrNull = z.pipe(
  z.nullish(z.string()),
  z.transform((text) => text || null),
)

const highlightMomentSchema = z.object({
  momentId: z.string(),
  origin: orElse(z.enum(['AUTO', 'CUSTOM']), 'AUTO'),
  startMs: z.number(),
  endMs: z.number(),
  score: z.pipe(
    z.nullish(z.number()),
    z.transform((score) => score ?? null),
  ),
  label: textOrNull,
  title: textOrNull,
  hook: textOrNull,
  payoff: textOrNull,
  why: textOrNull,
})
export type HighlightMoment = z.infer<typeof highlightMomentSchema>

/** The highlights of one source media, as the service answers them and as screens read them. */
export const highlightMomentsSchema = z.pipe(
  z.object({
    highlightId: z.string(),
    mediaId: z.string(),
    status: orElse(z.enum(['FINDING', 'READY', 'FAILED']), 'FINDING'),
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
    moments: z.pipe(
      z.nullish(z.array(highlightMomentSchema)),
      z.transform((moments) => moments ?? []),
    ),
  }),
  z.transform(({ highlightId, ...highlights }) => ({ id: highlightId, ...highlights })),
)
export type HighlightMoments = z.infer<typeof highlightMomentsSchema>

export type NewMoment = { startMs: number; endMs: number; title?: string }
