/*
 * Holds the ways to read, change and refetch a conversation in the React Query cache. Local
 * changes go through updateConversation, which mergeSavedMessages uses to add what the server has
 * saved, while refreshConversation asks the server again.
 */
import { type QueryClient, useQuery } from '@tanstack/react-query'

import { type AssistantMessage, type Conversation, useDomain } from '../../foundation/api/index.ts'
import { refreshQuery } from '../../foundation/live-events/index.ts'
import { assistantQueryKeys } from './query-keys.ts'

/** Asks nothing while there is no id. */
export function useConversationQuery(conversationId: string | null) {
  const { domain } = useDomain()
  return useQuery({
    queryKey: assistantQueryKeys.conversation(conversationId ?? ''),
    // The assertion relies on enabled below: with a null id the query does not start by itself.
    queryFn: () => domain.getAssistantContext().get(conversationId!),
    enabled: conversationId !== null,
  })
}

export function cachedConversation(cache: QueryClient, conversationId: string) {
  return cache.getQueryData<Conversation>(assistantQueryKeys.conversation(conversationId))
}

/** Does nothing to a conversation that is not cached. */
export function updateConversation(
  cache: QueryClient,
  conversationId: string,
  change: (conversation: Conversation) => Conversation,
): void {
  const conversation = cachedConversation(cache, conversationId)
  // A change that has nothing to do hands back the object it was given, and the comparison below
  // then spares a write. Without a cached conversation both sides are undefined, which ends the
  // same way.
  const changed = conversation && change(conversation)
  if (changed !== conversation)
    cache.setQueryData(assistantQueryKeys.conversation(conversationId), changed)
}

export function refreshConversation(cache: QueryClient, conversationId: string): void {
  refreshQuery(cache, assistantQueryKeys.conversation(conversationId))
  refreshQuery(cache, assistantQueryKeys.skills())
}

export function mergeSavedMessages(
  cache: QueryClient,
  conversationId: string,
  saved: readonly AssistantMessage[],
): void {
  updateConversation(cache, conversationId, (conversation) => {
    const { messages = [] } = conversation
    const known = new Set(messages.map(({ messageId }) => messageId))
    // A message that is already cached keeps its cached form. With 1 and 3 cached and 2 and 3
    // saved, only 2 is added, and sorting by seq puts it between them.
    const added = saved.filter(({ messageId }) => !known.has(messageId))
    if (added.length === 0) return conversation
    return { ...conversation, messages: [...messages, ...added].sort((a, b) => a.seq - b.seq) }
  })
}
