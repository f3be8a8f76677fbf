/*
 * Turns an error from sending a message into the state of its turn. The error is sorted into a
 * class first; the class and the stored question then decide between interrupted and failed,
 * whether the error is reported, and whether the conversation is fetched again.
 */
import type { QueryClient } from '@tanstack/react-query'

import {
  AssistantError,
  isConversationNotFound,
  isNetworkFailure,
  refusalOf,
} from '../../../foundation/api/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { refreshConversation } from '../conversation-cache.ts'
import { cachedTurn, type TurnFailure, updateTurn } from './turn-state.ts'

function classOf(error: unknown): TurnFailure | 'aborted' | 'in-progress' {
  if (error instanceof Error && error.name === 'AbortError') return 'aborted'
  const refusal = error instanceof AssistantError ? error : null
  // The codes are compared before the status, so a busy conversation is never taken for a refused
  // message, whatever status comes with it.
  if (refusal?.code === 'ConversationBusy') return 'busy'
  if (refusal?.code === 'TurnInProgressException') return 'in-progress'
  if (isConversationNotFound(error)) return 'not_found'
  if (refusal?.status === 400 || refusal?.status === 422) return 'refused'
  return isNetworkFailure(error) ? 'network' : 'turn_failed'
}

function report(error: unknown): void {
  const tags: Record<string, string> = { assistant: 'send-message' }
  if (error instanceof AssistantError) {
    const { code, field, reason } = error
    Object.assign(tags, { code }, field && { field }, reason && { reason })
  }
  reportError({ error, level: 'warning', tags })
}

export function handleTurnError(cache: QueryClient, conversationId: string, error: unknown): void {
  const failure = classOf(error)
  // With a savedMessage only the answer is missing, so the turn is interrupted; without one, the
  // same network error makes it failed.
  const isStoredButCut = failure === 'network' && cachedTurn(cache, conversationId)?.savedMessage
  if (failure === 'aborted' || failure === 'in-progress' || isStoredButCut) {
    updateTurn(cache, conversationId, () => ({ status: 'interrupted' }))
  } else {
    // The classes busy, not_found and network are shown in the turn but not reported.
    if (failure === 'turn_failed' || failure === 'refused') report(error)
    const refusal =
      failure === 'refused' && error instanceof AssistantError ? refusalOf(error) : null
    updateTurn(cache, conversationId, () => ({ status: 'failed', failure, refusal }))
  }
  if (failure !== 'in-progress') refreshConversation(cache, conversationId)
}
