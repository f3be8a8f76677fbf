import { type QueryClient, useMutation, useQueryClient } from '@tanstack/react-query'

import {
  cachedConversation,
  mergeSavedMessages,
  refreshConversation,
  updateConversation,
} from '../../features/conversations/index.ts'
import {
  type AgentBrief,
  type AgentRun,
  type AssistantMessage,
  type Conversation,
  type StartedRun,
  useDomain,
} from '../../foundation/api/index.ts'
import {
  agentRunQueryKey,
  conversationQueryKey,
  refreshQuery,
} from '../../foundation/live-events/index.ts'
import { isRunActive, isRunStatus, startingRunIdOf } from './run-identity.ts'

type Start = { messageId: string; editedBrief?: AgentBrief }

function withStartedBrief(
  messages: AssistantMessage[] = [],
  { messageId, editedBrief: brief }: Start,
): AssistantMessage[] {
  return messages.map((message) =>
    brief && message.messageId === messageId
      ? {
          ...message,
          parts: message.parts.map((part) => (part.type === 'brief' ? { ...part, brief } : part)),
        }
      : message,
  )
}

function optimisticRun(
  runId: string,
  conversationId: string,
  brief: AgentBrief,
  now: string,
): AgentRun {
  return {
    runId,
    brief,
    status: 'RUNNING',
    kind: 'CREATE',
    origin: { kind: 'CONVERSATION', id: conversationId },
    reason: null,
    reasons: [],
    projectIds: [],
    progress: null,
    waitingFor: null,
    editStyle: null,
    resources: [],
    overriddenBy: null,
    overridableChecks: [],
    createdAt: now,
    startedAt: now,
    updatedAt: now,
    finishedAt: null,
    version: 0,
  }
}

function showPlaceholder(cache: QueryClient, conversation: Conversation, start: Start): void {
  const { conversationId } = conversation
  const runId = startingRunIdOf(start.messageId)
  const now = new Date().toISOString()
  const messages = withStartedBrief(conversation.messages, start)
  const brief = messages
    .find(({ messageId }) => messageId === start.messageId)
    ?.parts.find((part) => part.type === 'brief')?.brief
  if (brief)
    cache.setQueryData(agentRunQueryKey(runId), optimisticRun(runId, conversationId, brief, now))
  const seq = Math.max(0, ...messages.map((message) => message.seq)) + 1
  const placeholder: AssistantMessage = {
    messageId: runId,
    seq,
    clientMessageId: null,
    role: 'ASSISTANT',
    parts: [{ type: 'run', runId }],
    createdAt: now,
  }
  updateConversation(cache, conversationId, () => ({
    ...conversation,
    activeRunId: runId,
    messages: [...messages, placeholder],
  }))
}

function showStartedRun(
  cache: QueryClient,
  conversationId: string,
  start: Start,
  { runId, status, message }: StartedRun,
): void {
  const placeholderId = startingRunIdOf(start.messageId)
  const placeholder = cache.getQueryData<AgentRun>(agentRunQueryKey(placeholderId))
  if (placeholder) {
    // A refusal is shown only with its reasons, which the copy lacks.
    const seed = {
      ...placeholder,
      runId,
      ...(isRunStatus(status) && status !== 'REFUSED' && { status }),
    }
    cache.setQueryData<AgentRun>(agentRunQueryKey(runId), (known) => known ?? seed)
  }
  refreshQuery(cache, agentRunQueryKey(runId))
  updateConversation(cache, conversationId, (conversation) => ({
    ...conversation,
    activeRunId: isRunActive(status) ? runId : null,
    messages: withStartedBrief(conversation.messages, start).filter(
      ({ messageId }) => messageId !== placeholderId,
    ),
  }))
  mergeSavedMessages(cache, conversationId, [message])
}

export function useStartRun(conversationId: string) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const queryKey = conversationQueryKey(conversationId)
  return useMutation({
    mutationFn: ({ messageId, editedBrief }: Start) =>
      domain.getAssistantContext().start(conversationId, messageId, editedBrief),
    onMutate: async (start) => {
      await cache.cancelQueries({ queryKey, exact: true })
      const before = cachedConversation(cache, conversationId)
      if (before) showPlaceholder(cache, before, start)
      return before
    },
    onSuccess: (started, start) => showStartedRun(cache, conversationId, start, started),
    onError: (_error, _start, before) => {
      if (before) cache.setQueryData(queryKey, before)
    },
    // The run may have ended before its start was answered, or begun although the answer was lost.
    onSettled: () => refreshConversation(cache, conversationId),
  })
}
