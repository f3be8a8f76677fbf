/*
 * Sends one message to the assistant and writes what comes back into two cache entries: the turn
 * holds the progress, the conversation holds the stored messages. runTurn begins the turn and
 * streamTurn sends the message under a silence limit, applying events as they arrive; errors end
 * in handleTurnError. Afterwards the conversation is refreshed if the stream was cut or the cached
 * copy is outdated.
 */
import type { QueryClient } from '@tanstack/react-query'

import {
  type Conversation,
  type Domain,
  isNetworkFailure,
  type OutgoingMessage,
  type TurnEvent,
} from '../../../foundation/api/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { refreshQuery } from '../../../foundation/live-events/index.ts'
import {
  cachedConversation,
  mergeSavedMessages,
  refreshConversation,
  updateConversation,
} from '../conversation-cache.ts'
import { assistantQueryKeys } from '../query-keys.ts'
import { type SilenceLimits, untilSilence } from './silence.ts'
import { handleTurnError } from './turn-failure.ts'
import { beginTurn, clearTurn, updateTurn } from './turn-state.ts'

export type TurnRequest = {
  domain: Pick<Domain, 'getAssistantContext'>
  cache: QueryClient
  conversationId: string
  message: OutgoingMessage
  locale: string
  signal: AbortSignal
  silenceLimits?: SilenceLimits
}

/** Never fails: whatever goes wrong is written into the turn. */
export async function runTurn(request: TurnRequest): Promise<void> {
  const { cache, conversationId, message } = request
  // Has to come first, because updateTurn does nothing for a conversation without a turn, and
  // events and errors would leave no trace.
  beginTurn(cache, conversationId, message)
  await streamTurn(request).catch((error: unknown) => handleTurnError(cache, conversationId, error))
}

async function streamTurn(request: TurnRequest): Promise<void> {
  const { domain, cache, conversationId, message, locale } = request
  // After its last event the entry may belong to the next turn, although this stream is still open.
  let hasEnded = false
  const onEvent = (event: TurnEvent) => {
    if (hasEnded) return
    hasEnded = event.type === 'done' || event.type === 'error'
    applyAssistantStreamEvent(cache, conversationId, event)
  }
  const send = (signal: AbortSignal, noteLife: () => void) =>
    domain.getAssistantContext().sendMessage(conversationId, message, {
      locale,
      signal,
      onEvent(event) {
        // Called for every event, even one that is dropped below, since any event shows that the
        // connection lives and restarts the timer with the longer limit.
        noteLife()
        onEvent(event)
      },
    })
  const answer = await untilSilence(request.signal, send, request.silenceLimits).catch(
    (error: unknown) => {
      // Once the stream has ended, its outcome is already written and a later error must not
      // replace it. The answer is then undefined, so neither kind below applies.
      if (!hasEnded) throw error
    },
  )

  // A saved result brings its message along instead of streaming it, so the message is merged and
  // the turn cleared here, as the done event does for a stream.
  if (answer?.kind === 'saved') {
    mergeSavedMessages(cache, conversationId, [answer.message])
    clearTurn(cache, conversationId)
  }
  const isCut = answer?.kind === 'streamed' && !hasEnded
  if (isCut) updateTurn(cache, conversationId, () => ({ status: 'interrupted' }))
  void refreshResources(request)
  if (isCut || isOutdated(cachedConversation(cache, conversationId)))
    refreshConversation(cache, conversationId)
  else refreshQuery(cache, assistantQueryKeys.skills())
}

function applyAssistantStreamEvent(
  cache: QueryClient,
  conversationId: string,
  event: TurnEvent,
): void {
  switch (event.type) {
    case 'message':
      // From here on savedMessage proves that the service has the question, so a network failure
      // interrupts the turn instead of failing it.
      updateTurn(cache, conversationId, () => ({
        savedMessage: event.message,
        status: 'streaming',
      }))
      return mergeSavedMessages(cache, conversationId, [event.message])
    case 'delta':
      return updateTurn(cache, conversationId, ({ text }) => ({
        text: text + event.text,
        status: 'streaming',
      }))
    case 'card':
      return updateTurn(cache, conversationId, ({ cards }) => ({ cards: [...cards, event.part] }))
    case 'done':
      // The message is merged before the turn is cleared, so the answer does not vanish in
      // between.
      mergeSavedMessages(cache, conversationId, [event.message])
      return clearTurn(cache, conversationId)
    case 'error':
      return updateTurn(cache, conversationId, () => ({
        status: 'failed',
        failure: event.code,
        refusal: null,
      }))
  }
}

/** Its media may be unknown, and clips that the answer has put together anew count differently now. */
function isOutdated({ messages = [], media = {} }: Partial<Conversation> = {}): boolean {
  // A part with the ids a and b counts as lacking media as soon as one of them has no entry.
  const lacksMedia = messages.some(({ parts }) =>
    parts.some((part) => part.type === 'media' && part.mediaIds.some((id) => !media[id])),
  )
  return lacksMedia || (messages.at(-1)?.parts.some(({ type }) => type === 'projects') ?? false)
}

/** The assistant may have added resources, or changed their notes. */
async function refreshResources({ domain, cache, conversationId }: TurnRequest): Promise<void> {
  try {
    const resources = await domain.getAssistantContext().listResources(conversationId)
    const queryKey = assistantQueryKeys.conversation(conversationId)
    // Read after the request and right before the write, since the conversation may have been
    // marked stale or fetched anew in the meantime.
    const wasStale = cache.getQueryState(queryKey)?.isInvalidated
    updateConversation(cache, conversationId, (conversation) => ({ ...conversation, resources }))
    // Writing marks an entry fresh, but a conversation left in mid-answer still lacks that answer.
    if (wasStale) void cache.invalidateQueries({ queryKey, exact: true, refetchType: 'none' })
  } catch (error) {
    // A failure here does not reach the turn: losing the network passes silently, anything else is
    // reported as a warning.
    if (!isNetworkFailure(error))
      reportError({ error, level: 'warning', tags: { assistant: 'resources' } })
  }
}
