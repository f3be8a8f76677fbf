import { z } from 'zod'

import { storedJson } from '../../../foundation/stored-values/index.ts'
import { scriptSchema } from '../script/index.ts'

/** Only a reload finds it: the chat ends with its screen, and the next one begins anew. */
export const storedRecordChat = storedJson('record-chat', () => sessionStorage)

const RECORD_CHAT_STAGES = ['choose', 'topic', 'review', 'record'] as const

const id = z.int()

const lineSchema = z.union([
  z.object({ id, from: z.literal('user'), text: z.string() }),
  z.object({ id, from: z.literal('ai'), kind: z.literal('text'), text: z.string() }),
  z.object({ id, from: z.literal('ai'), kind: z.literal('script'), version: z.int() }),
])

const savedSchema = z.object({
  entries: z.array(lineSchema).min(1),
  stage: z.enum(RECORD_CHAT_STAGES).catch('choose'),
  idea: z.string(),
  script: scriptSchema.nullable(),
  versions: z.array(scriptSchema),
})

export type RecordChatLine = z.infer<typeof lineSchema>
export type RecordChatStage = (typeof RECORD_CHAT_STAGES)[number]
type SavedRecordChat = z.infer<typeof savedSchema>

export const readSavedRecordChat = (): SavedRecordChat | null =>
  savedSchema.safeParse(storedRecordChat.read()).data ?? null

export function saveRecordChat(chat: SavedRecordChat): void {
  storedRecordChat.write(chat)
}
