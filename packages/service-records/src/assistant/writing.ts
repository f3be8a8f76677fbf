import { z } from 'zod/mini'

/** What the assistant proposes to write beside a published project. */
export const postSuggestionSchema = z.object({
  suggestionId: z.nullable(z.string()),
  status: z.enum(['READY', 'NO_SPEECH', 'TRANSCRIBING']),
  language: z.nullish(z.string()),
  tiktok: z.nullable(z.object({ caption: z.string() })),
  youtube: z.nullable(z.object({ title: z.string(), description: z.string() })),
})
export type PostSuggestion = z.infer<typeof postSuggestionSchema>

/** The answer of POST "assistant/scripts"; the recording screens know the form of the script. */
export const writtenScriptSchema = z.object({ scriptId: z.string(), script: z.unknown() })
export type WrittenScript = z.infer<typeof writtenScriptSchema>

/** The answer of POST "assistant/hooks". */
export const writtenHooksSchema = z.object({ hooks: z.array(z.string()) })
