import type { Jobs } from '../../jobs.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import { messageLineOf } from '../../requests/index.ts'
import type { RunCollections } from '../../runs/work/run-collections.ts'
import { Refusal } from '../../server/answer.ts'
import { type EventStream, openEventStream } from '../../server/event-stream.ts'
import type {
  ConversationShelf,
  Message,
  StoredConversation,
} from '../conversation/conversation-shelf.ts'
import type { IncomingMessage } from '../conversation/incoming-message.ts'
import { latestTextIn, withoutProject } from '../conversation/latest-text.ts'
import { materialIn } from '../conversation/material.ts'
import { MAX_RESOURCES } from '../conversation/resources.ts'
import type { FilmHearing } from '../films/film-hearing.ts'
import { REPLIES } from '../replies.ts'
import { type FoundReply, partsOf, type ReplyFinder } from './found-replies.ts'
import { createPlanCards } from './plan-cards.ts'
import { createPlansHeard } from './plans-heard.ts'

/** A turn ends with this error code, or its stream is cut after this many events. */
export type TurnMishap = { error?: string; cutAfterEvents?: number | null }

export type Turns = {
  /** Saves the message, then streams the assistant's answer to it. */
  take: (conversation: StoredConversation, message: IncomingMessage) => EventStream
  /** Saves a message that wants no answer; one that came before is not saved again. */
  save: (conversation: StoredConversation, message: IncomingMessage) => Message
  spoilNext: (mishap: TurnMishap) => void
}

type Collaborators = {
  shelf: ConversationShelf
  media: MediaShelf
  findReply: ReplyFinder
  projects: Pick<ProjectShelf, 'change'>
  runCollections: Pick<RunCollections, 'arrange'>
  films: FilmHearing
  jobs: Jobs
}
type Send = (event: string, data: unknown) => void

const TITLE_LENGTH = 60
const SECONDS_PER_WORD = 0.035

function senderOf(stream: EventStream, limit: number): Send {
  let sent = 0
  return (event, data) => {
    stream.send({ event, data })
    if (++sent === limit) stream.end()
  }
}

export function createTurns(collaborators: Collaborators, now: () => number): Turns {
  const { shelf, media, projects, findReply, films, runCollections, jobs } = collaborators
  /** The turns that go on, by their conversations */
  const running = new Map<string, Promise<void>>()
  const planCards = createPlanCards(shelf)
  const mishaps: TurnMishap[] = []

  const save: Turns['save'] = ({ conversationId, messages }, { clientMessageId, parts }) =>
    messages.find((earlier) => earlier.clientMessageId === clientMessageId) ??
    shelf.say(conversationId, { role: 'USER', clientMessageId, parts })

  const withMaterial = (conversation: StoredConversation): StoredConversation => {
    const material = materialIn(conversation, media, new Date(now()).toISOString())
    if (material.length === 0) return conversation
    const resources = [...conversation.resources, ...material].slice(0, MAX_RESOURCES)
    return shelf.change(conversation.conversationId, { resources })
  }

  const tellOnceHeard = createPlansHeard({
    shelf,
    findReply,
    films,
    jobs,
    turnEnded: (conversationId) => running.get(conversationId),
  })

  /** A message that can't be read now can't be read later either: sent again, it would only fail again. */
  const replyTo = (conversation: StoredConversation, language: string): Promise<FoundReply> => {
    const found = findReply(conversation, language)
    jobs.run('Reading a message', async () => void (await found))
    return found.catch((failure: unknown) => {
      if (jobs.signal.aborted) throw failure
      return { text: REPLIES.unread }
    })
  }

  const answer = async (conversationId: string, language: string, send: Send): Promise<void> => {
    const tool = { name: 'look_at_media', code: null, details: null }
    send('tool', { ...tool, status: 'running' })
    const [reply] = await Promise.all([
      replyTo(withMaterial(shelf.get(conversationId)!), language),
      jobs.pause(1),
    ])
    send('tool', { ...tool, status: 'ok' })
    const conversation = shelf.get(conversationId)!
    const [said, ...cards] = partsOf(reply)
    for (const word of said.text.split(/(?<= )/)) {
      send('delta', { text: word })
      await jobs.pause(SECONDS_PER_WORD)
    }
    for (const part of cards) send('card', { part })
    // Who takes a title back has chosen the one before it.
    for (const { projectId, title } of reply.titles ?? [])
      projects.change(projectId, { title, isNamed: true })
    if (reply.card?.type === 'projects') runCollections.arrange(conversation, reply.card.projectIds)
    if (!conversation.title) {
      const written = withoutProject(latestTextIn(conversation.messages))
      shelf.change(conversationId, { title: titleOf(messageLineOf(written)) })
    }
    const message = shelf.say(conversationId, { role: 'ASSISTANT', parts: [said, ...cards] })
    send('done', message)
    if (reply.unheard) tellOnceHeard(conversationId, message, reply.unheard, language)
  }

  const take: Turns['take'] = (conversation, message) => {
    const { conversationId, messages, activeRunId } = conversation
    const position = messages.findIndex(
      ({ clientMessageId }) => clientMessageId === message.clientMessageId,
    )
    const stored =
      position < 0 ? undefined : messages.slice(position).find(({ role }) => role === 'ASSISTANT')
    if (!stored && activeRunId) throw new Refusal(409, 'ConversationBusy')
    if (!stored && running.has(conversationId)) throw new Refusal(409, 'TurnInProgressException')
    if (!stored) planCards.changedBy(message.plan, conversation)

    const stream = openEventStream()
    const { error, cutAfterEvents } = (!stored && mishaps.shift()) || {}
    const send = senderOf(stream, cutAfterEvents ?? Infinity)
    send('message', save(conversation, message))
    if (stored || error) {
      send(stored ? 'done' : 'error', stored ?? { code: error })
      stream.end()
      return stream
    }
    const ended = Promise.withResolvers<void>()
    running.set(conversationId, ended.promise)
    // The answer is finished and kept even when nobody waits for it any more.
    jobs.run('A turn', async () => {
      try {
        await answer(conversationId, message.language, send)
      } catch (failure) {
        // An answer that was merely cut off would be waited for.
        if (!jobs.signal.aborted) send('error', { code: 'turn_failed' })
        throw failure
      } finally {
        running.delete(conversationId)
        ended.resolve()
        stream.end()
      }
    })
    return stream
  }

  return { save, take, spoilNext: (mishap) => void mishaps.push(mishap) }
}

function titleOf(request: string): string {
  if (request.length <= TITLE_LENGTH) return request || 'New video'
  return `${request.slice(0, TITLE_LENGTH).replace(/\s+\S*$/, '')}…`
}
