import type { Jobs } from '../jobs.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Estimator } from '../runs/estimates.ts'
import { type EventStream, openEventStream } from '../server/event-stream.ts'
import { Refusal } from '../server/answer.ts'
import type {
  ConversationShelf,
  Message,
  MessagePart,
  StoredConversation,
} from './conversation-shelf.ts'
import type { IncomingMessage } from './incoming-message.ts'
import { briefOf, REPLIES } from './replies.ts'

export type Turns = {
  /** Saves the message, then streams the assistant's answer to it. */
  take: (conversation: StoredConversation, message: IncomingMessage) => EventStream
  /** Saves a message that wants no answer; one that came before is not saved again. */
  save: (conversation: StoredConversation, message: IncomingMessage) => Message
}

type Collaborators = {
  shelf: ConversationShelf
  media: MediaShelf
  estimator: Estimator
  jobs: Jobs
}

const TITLE_LENGTH = 60
const SECONDS_PER_WORD = 0.035

export function createTurns({ shelf, media, estimator, jobs }: Collaborators): Turns {
  const busy = new Set<string>()

  const save: Turns['save'] = ({ conversationId, messages }, message) => {
    const { clientMessageId, parts } = message
    return (
      messages.find((earlier) => earlier.clientMessageId === clientMessageId) ??
      shelf.say(conversationId, { role: 'USER', clientMessageId, parts })
    )
  }

  const videosIn = ({ userId, messages, resources }: StoredConversation): string[] => {
    const mentioned = messages.findLast(({ parts }) => parts.some(({ type }) => type === 'media'))
    const ids = mentioned
      ? mentioned.parts.flatMap((part) => (part.type === 'media' ? part.mediaIds : []))
      : resources.map(({ mediaId }) => mediaId)
    const videos = media.allOf(userId).filter(({ contentKind }) => contentKind === 'VIDEO')
    return ids.filter((id) => videos.some(({ mediaId }) => mediaId === id))
  }

  const answerTo = (
    conversation: StoredConversation,
    { parts, language }: IncomingMessage,
  ): { text: string; card?: MessagePart } => {
    const videos = videosIn(conversation)
    if (videos.length === 0) return { text: REPLIES.askForVideo }
    const request = parts
      .map((part) => (part.type === 'text' ? part.text : ''))
      .join(' ')
      .trim()
    const brief = briefOf(request, videos, language)
    if (!brief) {
      return { text: REPLIES.askForGoal, card: { type: 'choices', options: REPLIES.goals } }
    }
    const estimate = estimator.estimate(conversation.userId, brief).basic
    const summary = REPLIES.summaries[brief.goal]
    return {
      text: REPLIES.briefs[brief.goal],
      card: { type: 'brief', brief, estimate, savedStyle: null, summary },
    }
  }

  const answer = async (
    conversationId: string,
    message: IncomingMessage,
    stream: EventStream,
  ): Promise<void> => {
    const conversation = shelf.get(conversationId)!
    const tool = { name: 'look_at_media', code: null, details: null }
    stream.send({ event: 'tool', data: { ...tool, status: 'running' } })
    await jobs.pause(1)
    stream.send({ event: 'tool', data: { ...tool, status: 'ok' } })
    const { text, card } = answerTo(conversation, message)
    for (const word of text.split(/(?<= )/)) {
      stream.send({ event: 'delta', data: { text: word } })
      await jobs.pause(SECONDS_PER_WORD)
    }
    if (card) stream.send({ event: 'card', data: { part: card } })
    const parts: MessagePart[] = [{ type: 'text', text }, ...(card ? [card] : [])]
    if (!conversation.title) shelf.change(conversationId, { title: titleOf(message) })
    const said = shelf.say(conversationId, { role: 'ASSISTANT', parts })
    stream.send({ event: 'done', data: said })
  }

  const titleOf = ({ parts }: IncomingMessage): string => {
    const text = parts.find((part) => part.type === 'text')?.text
    return text?.slice(0, TITLE_LENGTH) ?? 'New video'
  }

  return {
    save,
    take: (conversation, message) => {
      const { conversationId } = conversation
      if (busy.has(conversationId)) throw new Refusal(409, 'TurnInProgressException')
      busy.add(conversationId)
      const stream = openEventStream()
      stream.send({ event: 'message', data: save(conversation, message) })
      // The answer is finished and kept even when nobody waits for it any more.
      jobs.run('A turn', () =>
        answer(conversationId, message, stream).finally(() => {
          busy.delete(conversationId)
          stream.end()
        }),
      )
      return stream
    },
  }
}
