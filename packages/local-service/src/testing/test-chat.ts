import { randomUUID } from 'node:crypto'

import {
  agentRunSchema,
  conversationAnswerSchema,
  mediaLibraryPageSchema,
  type MessagePart,
  startedRunSchema,
} from '@kavrix/service-records'

import type { TestClient } from './test-service.ts'

/** A conversation over one of the films that every account has, with a plan for two clips */
export async function openTestChat(client: TestClient) {
  const opened = await client.ask(conversationAnswerSchema, 'POST', 'assistant/conversations')
  const path = `assistant/conversations/${opened.conversationId}`
  const write = (message: object) =>
    client.outcome('POST', `${path}/messages`, { clientMessageId: randomUUID(), ...message })

  /** The latest part of a kind, as the page reads it, and which message holds it */
  const latest = async <Type extends MessagePart['type']>(type: Type) => {
    const { messages } = await client.ask(conversationAnswerSchema, 'GET', path)
    const isOfType = (part: MessagePart): part is Extract<MessagePart, { type: Type }> =>
      part.type === type
    return messages!
      .flatMap(({ messageId, parts }) =>
        parts.filter(isOfType).map((part) => ({ ...part, messageId })),
      )
      .at(-1)
  }

  const { media } = await client.ask(mediaLibraryPageSchema, 'GET', 'media?contentKind=VIDEO')
  const { mediaId } = media[0]!
  const film = { type: 'media', mediaIds: [mediaId] }
  await write({ parts: [film, { type: 'text', text: '2 clips' }] })
  const { messageId, brief } = (await latest('brief'))!
  /** Answers what tells how the run goes. */
  const start = async (edited: object = brief) => {
    const target = `${path}/messages/${messageId}/start`
    const { runId } = await client.ask(startedRunSchema, 'POST', target, { brief: edited })
    return () => client.ask(agentRunSchema, 'GET', `agentruns/${runId}`)
  }
  return { write, latest, start, mediaId, plan: { messageId, brief } }
}
