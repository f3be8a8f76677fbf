/*
 * Brings the cached conversation and the cached conversation list up to date with one event. The
 * event carries the running run and the last sequence number but no messages, so the run id is
 * written in place and a fetch is asked for when the cached copy turns out to lack something.
 * While the assistant's turn is sending or streaming, the conversation itself is not fetched.
 */
import type { InfiniteData, QueryClient } from '@tanstack/react-query'

import type { Conversation, UserEventBody } from '../api/index.ts'
import {
  assistantTurnQueryKey,
  conversationListQueryKey,
  conversationQueryKey,
} from './query-keys.ts'
import { refreshQuery } from './refresh-query.ts'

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
  // A running fetch may have been answered before this change.
  const isFetching = cache.isFetching({ queryKey, exact: true }) > 0
  // Comes before the check for a cached copy, because during the first load there is none yet and
  // that load may already be out of date.
  if (isFetching && !isTurnBusy(cache, conversationId)) refreshQuery(cache, queryKey)
  if (!conversation) return
  if (conversation.activeRunId !== activeRunId) {
    cache.setQueryData<Conversation>(queryKey, { ...conversation, activeRunId })
  }
  // The leading 0 covers a conversation without messages. With cached messages 1 to 4 and lastSeq
  // 5 the copy is behind; with lastSeq 4 it is not.
  const highestSeq = Math.max(0, ...(conversation.messages ?? []).map((message) => message.seq))
  // A run that fails or is cancelled adds no message, yet it leaves a collection behind.
  const hasRunEnded = conversation.activeRunId !== null && activeRunId === null
  const isBehind = lastSeq > highestSeq || conversation.title === null || hasRunEnded
  if (isBehind && !isTurnBusy(cache, conversationId)) refreshQuery(cache, queryKey)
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
  // Already on top and titled, the entry needed only its run id. Otherwise its place or title must
  // come from the service, and a list fetch that is already running is kept.
  if (newest?.conversationId === conversationId && newest.title) return
  void cache.invalidateQueries({ queryKey }, { cancelRefetch: false })
}

/** While a turn runs its own answer brings the messages; a refetch would show them twice. */
function isTurnBusy(cache: QueryClient, conversationId: string): boolean {
  const turn = cache.getQueryData<{ status?: string }>(assistantTurnQueryKey(conversationId))
  return turn?.status === 'sending' || turn?.status === 'streaming'
}
