import type { InfiniteData, QueryClient } from '@tanstack/react-query'

import type { Conversation, UserEventBody } from '../api/index.ts'
import {
  assistantTurnQueryKey,
  conversationListQueryKey,
  conversationQueryKey,
} from './query-keys.ts'

type ConversationUpdate = UserEventBody<'conversation.updated'>

export type ListedConversation = Pick<Conversation, 'conversationId' | 'title' | 'activeRunId'>
export type ConversationListPage = { conversations: readonly ListedConversation[] }

export function applyConversationUpdate(cache: QueryClient, update: ConversationUpdate): void {
  applyToConversation(cache, update)
  applyToList(cache, update)
}

function applyToConversation(cache: QueryClient, update: ConversationUpdate): void {
  const { conversationId, activeRunId, lastSeq } = update
  const queryKey = conversationQueryKey(conversationId)
  const conversation = cache.getQueryData<Conversation>(queryKey)
  if (!conversation) return
  if (conversation.activeRunId !== activeRunId) {
    cache.setQueryData<Conversation>(queryKey, { ...conversation, activeRunId })
  }
  const highestSeq = Math.max(0, ...(conversation.messages ?? []).map((message) => message.seq))
  const isBehind = lastSeq > highestSeq || conversation.title === null
  if (isBehind && !isTurnBusy(cache, conversationId)) {
    void cache.invalidateQueries({ queryKey, exact: true }, { cancelRefetch: false })
  }
}

function applyToList(cache: QueryClient, update: ConversationUpdate): void {
  const { conversationId, activeRunId } = update
  const queryKey = conversationListQueryKey
  const list = cache.getQueryData<InfiniteData<ConversationListPage>>(queryKey)
  if (!list) return
  const pages = list.pages.map((page) => ({
    ...page,
    conversations: page.conversations.map((entry) =>
      entry.conversationId === conversationId ? { ...entry, activeRunId } : entry,
    ),
  }))
  cache.setQueryData(queryKey, { ...list, pages })
  const newest = pages[0]?.conversations[0]
  if (newest?.conversationId === conversationId && newest.title) return
  void cache.invalidateQueries({ queryKey }, { cancelRefetch: false })
}

/** While a turn runs its own answer brings the messages; a refetch would show them twice. */
function isTurnBusy(cache: QueryClient, conversationId: string): boolean {
  const turn = cache.getQueryData<{ status?: string }>(assistantTurnQueryKey(conversationId))
  return turn?.status === 'sending' || turn?.status === 'streaming'
}
