/*
 * Maps each type of live event to the cached entries it affects. A rule either lists query keys
 * with a mode, which the shared code merges or refetches, or brings its own function where that is
 * not enough. The entity id keeps versions of different entities apart, so an old event for one
 * does not block a newer one for another.
 */
import type { QueryClient, QueryKey } from '@tanstack/react-query'

import type { CreditBalance, UserEventBody, UserEventType } from '../api/index.ts'
import { USER_QUERY_KEY } from '../session/index.ts'
import { applyConversationUpdate } from './conversation-update.ts'
import { applyImportProgress, applyMediaUpdate } from './media-update.ts'
import {
  agentRunQueryKey,
  calendarQueryKey,
  collectionsQueryKey,
  creditsBalanceQueryKey,
  creditsQueryKey,
  editorProjectQueryKey,
  renderQueryKey,
  republishableQueryKey,
  socialsQueryKey,
  transcriptsQueryKey,
} from './query-keys.ts'

export type ApplyMode = 'merge' | 'refetch' | 'merge-and-refetch'

/**
 * The presence of "apply" selects the branch at run time, so a rule with its own function has its
 * keys and mode ignored.
 */
type CacheRule<Body> = {
  /** The entity whose versions are compared. */
  entityId: (body: Body) => string
} & (
  | { queryKeys: (body: Body) => readonly QueryKey[]; mode: (body: Body) => ApplyMode }
  | { apply: (cache: QueryClient, body: Body) => void }
)

/**
 * A run with one of these statuses is merged and then fetched in full; other statuses are only
 * merged.
 */
const TERMINAL_RUN_STATUSES: readonly string[] = ['SUCCEEDED', 'FAILED', 'CANCELLED']

const refetch = (): ApplyMode => 'refetch'

/** What each live event changes in the cached answers of the service. */
export const USER_EVENT_CACHE_RULES: {
  readonly [Type in UserEventType]: CacheRule<UserEventBody<Type>>
} = {
  'media.updated': {
    entityId: ({ mediaId }) => mediaId,
    apply: (cache, body) => {
      applyMediaUpdate(cache, body)
      applyImportProgress(cache, body)
    },
  },
  'media.transcript': {
    entityId: ({ mediaId }) => mediaId,
    queryKeys: () => [transcriptsQueryKey],
    mode: refetch,
  },
  'connection.updated': {
    entityId: ({ network }) => network,
    // The narrower key refreshes the connections and leaves cached social videos alone.
    queryKeys: () => [USER_QUERY_KEY, [...socialsQueryKey, 'connections']],
    mode: refetch,
  },
  'publication.updated': {
    entityId: ({ publicationId }) => publicationId,
    queryKeys: () => [calendarQueryKey, republishableQueryKey],
    mode: refetch,
  },
  'run.updated': {
    entityId: ({ runId }) => runId,
    queryKeys: ({ runId }) => [agentRunQueryKey(runId)],
    mode: ({ status }) => (TERMINAL_RUN_STATUSES.includes(status) ? 'merge-and-refetch' : 'merge'),
  },
  'conversation.updated': {
    entityId: ({ conversationId }) => conversationId,
    apply: applyConversationUpdate,
  },
  'collection.updated': {
    entityId: ({ collectionId }) => collectionId,
    queryKeys: () => [collectionsQueryKey],
    mode: refetch,
  },
  'project.updated': {
    entityId: ({ projectId }) => projectId,
    // Three separate keys, since neither the document nor the project list lies under the editor's
    // key.
    queryKeys: ({ projectId }) => [
      editorProjectQueryKey(projectId),
      ['project-documents', projectId],
      ['projects', 'list'],
    ],
    mode: refetch,
  },
  'render.updated': {
    entityId: ({ id }) => id,
    queryKeys: ({ id }) => [renderQueryKey(id)],
    mode: () => 'merge',
  },
  'credits.changed': {
    // There is one balance per user, so a constant id puts all credit events into a single version
    // sequence.
    entityId: () => 'me',
    apply: (cache, { balance, held }) => {
      // Shows the new amounts at once, but only over a balance that is already cached.
      cache.setQueryData<CreditBalance>(
        creditsBalanceQueryKey,
        (credits) => credits && { ...credits, balance, held },
      )
      // The key is a prefix of the balance key, so the balance just written is fetched again with
      // the other credit entries.
      void cache.invalidateQueries({ queryKey: creditsQueryKey })
    },
  },
}
