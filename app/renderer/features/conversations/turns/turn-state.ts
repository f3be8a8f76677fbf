import { type QueryClient, skipToken, useQuery } from '@tanstack/react-query'

import type {
  AssistantMessage,
  AssistantRefusalReason,
  MessagePart,
  OutgoingMessage,
} from '../../../foundation/api/index.ts'
import { cachedConversation } from '../conversation-cache.ts'
import { assistantQueryKeys } from '../query-keys.ts'
import { textOfMessage } from './outgoing-message.ts'
import { withoutProjectHeaders } from './project-header.ts'

export type TurnFailure =
  | 'busy'
  | 'not_found'
  | 'refused'
  | 'network'
  | 'turn_failed'
  | 'model_unavailable'

export type TurnRefusal = { reason: AssistantRefusalReason | null; limit: number | null }

/** The latest message of a conversation with its answer, until the service has stored both. */
export type TurnState = {
  message: OutgoingMessage
  createdAt: string
  savedMessage: AssistantMessage | null
  text: string
  cards: MessagePart[]
  status: 'sending' | 'streaming' | 'interrupted' | 'failed'
  failure: TurnFailure | null
  refusal: TurnRefusal | null
  /** The message whose place this one took, and which exists nowhere else. */
  displaced?: OutgoingMessage
}

export const isTurnActive = (turn: TurnState | null | undefined): boolean =>
  turn?.status === 'sending' || turn?.status === 'streaming'

// A message that could not be sent exists only here, so the entry is never collected.
const turnQueryOf = (conversationId: string) =>
  ({
    queryKey: assistantQueryKeys.turn(conversationId),
    queryFn: skipToken,
    gcTime: Infinity,
  }) as const

export function useTurn(conversationId: string): TurnState | null {
  return useQuery<TurnState | null>(turnQueryOf(conversationId)).data ?? null
}

const withoutText = (turn: TurnState | null) => turn && { ...turn, text: '' }

/** Unlike the turn itself, this does not change with every streamed piece. */
export function useTurnWithoutText(conversationId: string): TurnState | null {
  return useQuery({ ...turnQueryOf(conversationId), select: withoutText }).data ?? null
}

/** Like `useTurnWithoutText`, this does not change with every streamed piece. */
export function useIsTurnActive(conversationId: string): boolean {
  return useQuery({ ...turnQueryOf(conversationId), select: isTurnActive }).data ?? false
}

export function cachedTurn(cache: QueryClient, conversationId: string): TurnState | null {
  return cache.getQueryData<TurnState | null>(assistantQueryKeys.turn(conversationId)) ?? null
}

export function beginTurn(
  cache: QueryClient,
  conversationId: string,
  message: OutgoingMessage,
): void {
  void cache.cancelQueries({
    queryKey: assistantQueryKeys.conversation(conversationId),
    exact: true,
  })
  const earlier = cachedTurn(cache, conversationId)
  const kept = earlier?.message.clientMessageId === message.clientMessageId ? earlier : null
  const displaced = isTurnActive(earlier)
    ? undefined
    : unstoredMessageOf(cache, conversationId, earlier)
  cache.setQueryData<TurnState>(assistantQueryKeys.turn(conversationId), {
    ...newTurnOf(message),
    ...(kept && { createdAt: kept.createdAt, savedMessage: kept.savedMessage }),
    displaced: kept ? kept.displaced : displaced,
  })
}

const newTurnOf = (message: OutgoingMessage): TurnState => ({
  message,
  createdAt: new Date().toISOString(),
  savedMessage: null,
  text: '',
  cards: [],
  status: 'sending',
  failure: null,
  refusal: null,
})

/** A message of an earlier page that had no answer can be sent again, under its own id. */
export function restoreTurn(
  cache: QueryClient,
  conversationId: string,
  message: OutgoingMessage,
): void {
  cache.setQueryData<TurnState>(assistantQueryKeys.turn(conversationId), {
    ...newTurnOf(message),
    status: 'failed',
    failure: 'network',
  })
}

/** The message that the service is not known to have. A refused one stands in the composer already. */
function unstoredMessageOf(
  cache: QueryClient,
  conversationId: string,
  turn: TurnState | null | undefined,
): OutgoingMessage | undefined {
  if (!turn || turn.savedMessage || turn.failure === 'refused') return undefined
  const { messages = [] } = cachedConversation(cache, conversationId) ?? {}
  return turnQuestionOf(messages, turn) ? undefined : turn.message
}

const [TURNS_SCOPE] = assistantQueryKeys.turn('')

/** By conversation: what is on its way or being answered, or went out in vain. */
export function unfinishedMessages(cache: QueryClient): Map<string, OutgoingMessage> {
  const turns = cache.getQueriesData<TurnState | null>({ queryKey: [TURNS_SCOPE] })
  return new Map(
    turns.flatMap(([[, conversationId], turn]) => {
      const message = isTurnActive(turn)
        ? turn?.message
        : unstoredMessageOf(cache, String(conversationId), turn)
      return message ? [[String(conversationId), message]] : []
    }),
  )
}

export function updateTurn(
  cache: QueryClient,
  conversationId: string,
  changeOf: (turn: TurnState) => Partial<TurnState>,
): void {
  const turn = cachedTurn(cache, conversationId)
  if (turn)
    cache.setQueryData(assistantQueryKeys.turn(conversationId), { ...turn, ...changeOf(turn) })
}

export function clearTurn(cache: QueryClient, conversationId: string): void {
  cache.setQueryData(assistantQueryKeys.turn(conversationId), null)
}

type Question = Pick<TurnState, 'message'> & Partial<Pick<TurnState, 'savedMessage'>>

export function turnQuestionOf(
  messages: readonly AssistantMessage[],
  { message, savedMessage }: Question,
): AssistantMessage | undefined {
  return messages.find(
    ({ messageId, clientMessageId }) =>
      messageId === savedMessage?.messageId || clientMessageId === message.clientMessageId,
  )
}

export function isTurnAnswered(messages: readonly AssistantMessage[], turn: Question): boolean {
  const question = turnQuestionOf(messages, turn)
  return (
    question !== undefined &&
    messages.some(({ role, seq }) => role === 'ASSISTANT' && seq > question.seq)
  )
}

const draftOf = (message: OutgoingMessage): { key: string; text: string } | null => {
  const text = withoutProjectHeaders(textOfMessage(message))
  return text ? { key: message.clientMessageId, text } : null
}

/** The text that the composer gives back, so that it can be changed and sent again. */
export function refusedTurnDraft(turn: TurnState | null): { key: string; text: string } | null {
  if (turn?.status !== 'failed' || turn.failure !== 'refused') return null
  return draftOf(turn.message)
}

const returnedDraft = (turn: TurnState | null) =>
  refusedTurnDraft(turn) ?? (turn?.displaced ? draftOf(turn.displaced) : null)

/** The text that was refused, or that failed before the person sent another. */
export function useReturnedDraft(conversationId: string) {
  return useQuery({ ...turnQueryOf(conversationId), select: returnedDraft }).data ?? null
}
