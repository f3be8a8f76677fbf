import { z } from 'zod/mini'

const issuesSchema = z.optional(z.array(z.string()))
const checkSchema = z.optional(z.object({ score: z.number(), issue: z.nullish(z.string()) }))

/** How well a result was recorded and told; every score is out of 100. */
export const qualityAnalysisSchema = z.object({
  hook: z.optional(z.object({ score: z.number(), issues: issuesSchema, seconds: z.number() })),
  script: z.optional(z.object({ score: z.number(), toFix: issuesSchema })),
  recording: z.optional(
    z.object({ framing: checkSchema, light: checkSchema, sound: checkSchema, motion: checkSchema }),
  ),
})
export type QualityAnalysis = z.infer<typeof qualityAnalysisSchema>
