import { catch as orElse, z } from 'zod/mini'

export const apiErrorEntrySchema = z.object({
  code: z.string(),
  message: z.string(),
  field: z.optional(z.string()),
  details: z.optional(z.record(z.string(), z.unknown())),
})
export type ApiErrorEntry = z.infer<typeof apiErrorEntrySchema>

export const apiErrorBodySchema = z.object({
  code: z.optional(z.string()),
  field: z.optional(z.string()),
  errors: z.optional(z.array(apiErrorEntrySchema)),
})
export type ApiErrorBody = z.infer<typeof apiErrorBodySchema>

/** The same body read for its codes alone. */
export const refusedAnswerSchema = orElse(
  z.object({
    code: z.optional(z.string()),
    errors: z.optional(z.array(z.object({ code: z.string(), details: z.optional(z.unknown()) }))),
  }),
  {},
)
export type RefusedAnswer = z.infer<typeof refusedAnswerSchema>
