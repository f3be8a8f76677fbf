/*
 * Adds, annotates and removes the resources of a conversation and keeps its cached copy in step.
 * An addition or a new note reaches the cache once the server has answered, whereas a removal
 * shows at once. When a note or a removal fails, the conversation is fetched again, so the
 * server's list replaces the local one. Failed additions leave the cache as it was and have their
 * own messages.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import {
  ApiError,
  AssistantError,
  type ConversationResource,
  useDomain,
} from '../../foundation/api/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import { refreshQuery } from '../../foundation/live-events/index.ts'
import { updateConversation } from './conversation-cache.ts'
import { assistantQueryKeys } from './query-keys.ts'

export const MAX_CONVERSATION_RESOURCES = 50

type ResourceRef = { conversationId: string; mediaId: string }

/**
 * Keeps one entry for each mediaId: a resource that is already listed is replaced where it stands,
 * and a new one goes to the end. The list passed in stays untouched, as cached data must.
 */
function withResource(
  resources: ConversationResource[],
  stored: ConversationResource,
): ConversationResource[] {
  const index = resources.findIndex(({ mediaId }) => mediaId === stored.mediaId)
  return index < 0 ? [...resources, stored] : resources.with(index, stored)
}

export function useConversationResources() {
  const assistant = useDomain().domain.getAssistantContext()
  const cache = useQueryClient()
  const change = (
    conversationId: string,
    listOf: (resources: ConversationResource[]) => ConversationResource[],
  ) =>
    updateConversation(cache, conversationId, (conversation) => ({
      ...conversation,
      resources: listOf(conversation.resources ?? []),
    }))
  const store = (stored: ConversationResource, { conversationId }: ResourceRef) =>
    change(conversationId, (resources) => withResource(resources, stored))
  const refetch = (_error: Error, { conversationId }: ResourceRef) =>
    refreshQuery(cache, assistantQueryKeys.conversation(conversationId))

  return {
    add: useMutation({
      // One at a time, so that the limit falls on those that came last.
      scope: { id: 'chat-resource-add' },
      // Counts the failures before this one, so 0 and 1 allow another attempt and 2 does not:
      // three attempts at most. Refusals that are not retryable end it at once.
      retry: (failures, error) => failures < 2 && error instanceof ApiError && error.isRetryable,
      mutationFn: ({ conversationId, ...resource }: ResourceRef & { note?: string }) =>
        assistant.addResource(conversationId, resource),
      onSuccess: store,
    }),
    updateNote: useMutation({
      mutationFn: ({ conversationId, mediaId, note }: ResourceRef & { note: string | null }) =>
        assistant.updateResourceNote(conversationId, mediaId, note),
      onSuccess: store,
      onError: refetch,
    }),
    remove: useMutation({
      mutationFn: ({ conversationId, mediaId }: ResourceRef) =>
        assistant.removeResource(conversationId, mediaId),
      // Runs before the request is sent. No earlier list is kept for a rollback, so a refused
      // removal comes back only through the refetch in onError.
      onMutate: ({ conversationId, mediaId }) =>
        change(conversationId, (resources) =>
          resources.filter((resource) => resource.mediaId !== mediaId),
        ),
      onError: refetch,
    }),
  }
}

export function useResourceAddFailureMessage(): (error: unknown, name?: string) => void {
  const { t } = useTranslation('assistant', { keyPrefix: 'resources' })
  const show = (title: string) => void showToast({ status: 'danger', title })
  return (error, name) => {
    // An error without such a code, like a lost connection, passes both checks below and is
    // reported. The two known refusals are explained to the user and not reported.
    const code = error instanceof AssistantError ? error.code : null
    if (code === 'TooManyResources') return show(t('full', { max: MAX_CONVERSATION_RESOURCES }))
    if (code === 'InvalidResource') return show(t('add_refused'))
    reportError({ error, tags: { assistant: 'resource' } })
    show(name ? t('add_failed_named', { name }) : t('add_failed'))
  }
}
