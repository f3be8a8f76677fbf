/*
 * Reads the body of a failed answer in two ways, one strict about its entries and one that falls
 * back to an empty object.
 */
import { z } from 'zod'

export const apiErrorEntrySchema = z.object({
  code: z.string(),
  message: z.string(),
  field: z.string().optional(),
  details: z.record(z.string(), z.unknown()).optional(),
})
export type ApiErrorEntry = z.infer<typeof apiErrorEntrySchema>

/**
 * An entry without a message fails this schema, yet `refusedAnswerSchema` can still read its code.
 */
export const apiErrorBodySchema = z.object({
  code: z.string().optional(),
  field: z.string().optional(),
  errors: z.array(apiErrorEntrySchema).optional(),
})
export type ApiErrorBody = z.infer<typeof apiErrorBodySchema>

/** The same body read for its codes alone. */
export const refusedAnswerSchema = z
  .object({
    code: z.string().optional(),
    errors: z.array(z.object({ code: z.string(), details: z.unknown().optional() })).optional(),
  })
  .catch({})
export type RefusedAnswer = z.infer<typeof refusedAnswerSchema>
