import { z } from 'zod/mini'

import { mediaRecordSchema } from '../media/media.ts'
import { projectSchema } from '../projects/project.ts'
import { type AssistantMessage, assistantMessageSchema } from './message.ts'

/** A media item that the user gave the conversation as material. */
export const conversationResourceSchema = z.object({
  mediaId: z.string(),
  note: z.nullable(z.string()),
  addedAt: z.nullish(z.string()),
})
export type ConversationResource = z.infer<typeof conversationResourceSchema>

/** The answer of GET "assistant/conversations/{conversationId}". */
export const conversationAnswerSchema = z.object({
  conversationId: z.string(),
  /** Null until the service names the conversation. */
  title: z.nullable(z.string()),
  messages: z.optional(z.array(assistantMessageSchema)),
  media: z.optional(z.record(z.string(), mediaRecordSchema)),
  projects: z.optional(z.record(z.string(), projectSchema)),
  resources: z.array(conversationResourceSchema),
  activeRunId: z.nullable(z.string()),
  collections: z.optional(z.array(z.object({ collectionId: z.string() }))),
  collectionId: z.nullish(z.string()),
})
export type ConversationAnswer = z.infer<typeof conversationAnswerSchema>

/** A conversation; the answer to its creation may lack messages, media and projects. */
export type Conversation = ConversationAnswer & { collectionId: string | null }

export type StartedRun = { runId: string; status: string; message: AssistantMessage }

export const startedRunSchema = z.object({
  runId: z.string(),
  status: z.string(),
  message: assistantMessageSchema,
})
