import { z } from 'zod'

import { mediaRecordSchema } from './media.ts'
import { type AssistantMessage, assistantMessageSchema } from './message.ts'
import { projectSchema } from './project.ts'

/** A media item that the user gave the conversation as material. */
export const conversationResourceSchema = z.object({
  mediaId: z.string(),
  note: z.string().nullable(),
  addedAt: z.string().nullish(),
})
export type ConversationResource = z.infer<typeof conversationResourceSchema>

/** The answer of GET "assistant/conversations/{conversationId}". */
export const conversationAnswerSchema = z.object({
  conversationId: z.string(),
  /** Null until the service names the conversation. */
  title: z.string().nullable(),
  messages: z.array(assistantMessageSchema).optional(),
  media: z.record(z.string(), mediaRecordSchema).optional(),
  projects: z.record(z.string(), projectSchema).optional(),
  resources: z.array(conversationResourceSchema),
  activeRunId: z.string().nullable(),
  collections: z.array(z.object({ collectionId: z.string() })).optional(),
  collectionId: z.string().nullish(),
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
