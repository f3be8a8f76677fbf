/*
 * Holds a conversation between a made-up user and the assistant about one film, and can set it
 * back. A chat carries ids and the clips that are there; messages and projects stay in the stores
 * behind its areas and are looked up anew. One way to add messages runs a real turn, the other
 * writes both sides itself. The way back is a snapshot, so it has to be taken before whatever is
 * to be undone.
 */
import { randomUUID } from 'node:crypto'
import type { Readable } from 'node:stream'
import { text as textOf } from 'node:stream/consumers'

import type {
  MessagePart,
  StoredConversation,
} from '../../packages/local-service/src/assistant/conversation/conversation-shelf.ts'
import type { StoredProject } from '../../packages/local-service/src/projects/stored-project.ts'
import type { Areas } from '../../packages/local-service/src/testing/own-areas.ts'
import type { Clip } from './clip.ts'
import type { Film } from './film.ts'

/** What somebody and the assistant write about a film, and the clips that are there of it */
export type Chat = {
  areas: Areas
  film: Film
  userId: string
  mediaId: string
  conversationId: string
  /**
   * Starts empty and is replaced as a whole once a plan is carried out; the way back leaves it
   * alone.
   */
  there: Clip[]
}

/** So many that no plan has to be smaller */
const CREDITS = 50_000

export function startChat(areas: Areas, film: Film): Chat {
  const userId = randomUUID()
  areas.credits.setBalance(userId, CREDITS, 0)
  const fileName = film.name.replace('.txt', '.mp4')
  const { mediaId } = areas.drawn.add(
    { userId, fileName, sizeBytes: 100_000_000, contentType: 'video/mp4' },
    { title: film.title, script: film.script, width: 1920, height: 1080 },
  )
  const { conversationId } = areas.conversations.add(userId)
  return { areas, film, userId, mediaId, conversationId, there: [] }
}

export const conversationOf = ({ areas, userId, conversationId }: Chat): StoredConversation =>
  areas.conversations.find(userId, conversationId)

/** The first message brings in the film. */
function writtenIn(chat: Chat, text: string): MessagePart[] {
  const film = { type: 'media' as const, mediaIds: [chat.mediaId] }
  // Judged by the stored messages, so a conversation set back to its empty start brings in the
  // film again.
  const isFirst = conversationOf(chat).messages.length === 0
  return [...(isFirst ? [film] : []), { type: 'text', text }]
}

/** What the assistant answers */
export async function ask(chat: Chat, text: string): Promise<MessagePart[]> {
  // Taken before the turn, because its length finds the reply: with 4 messages there, the user's
  // becomes number 4 and the answer number 5.
  const conversation = conversationOf(chat)
  const { answer } = chat.areas.turns.take(conversation, {
    clientMessageId: randomUUID(),
    parts: writtenIn(chat, text),
    language: 'en',
    wantsReply: true,
  })
  // Reading to the end waits for the turn; the reply itself comes from the store.
  await textOf(answer.body as Readable)
  const reply = conversationOf(chat).messages[conversation.messages.length + 1]
  if (!reply) throw new Error(`The assistant has not answered "${text}"`)
  return reply.parts
}

/** As if the assistant had answered with this card */
export function pretendAnswer(chat: Chat, text: string, card?: MessagePart): void {
  const { areas, conversationId } = chat
  areas.conversations.say(conversationId, { role: 'USER', parts: writtenIn(chat, text) })
  const parts: MessagePart[] = [{ type: 'text', text: 'All right.' }, ...(card ? [card] : [])]
  areas.conversations.say(conversationId, { role: 'ASSISTANT', parts })
}

/** Gives the way back to how everything is now. */
export function wayBackTo(chat: Chat): () => void {
  const conversations = chat.areas.store.table<StoredConversation>('conversations')
  const projects = chat.areas.store.table<StoredProject>('projects')
  const conversation = conversationOf(chat)
  // Projects made after this point stay in the store, as the way back puts just these in place
  // again.
  const own = chat.areas.projects.allOf(chat.userId)
  return () => {
    conversations.put(conversation.conversationId, conversation)
    for (const project of own) projects.put(project.projectId, project)
  }
}
