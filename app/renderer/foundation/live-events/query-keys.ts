import type { QueryKey } from '@tanstack/react-query'

export function mediaQueryKey(mediaId: string): QueryKey {
  return ['media', mediaId]
}

/** One page list follows with project id, content kind and search text. */
export const mediaLibraryQueryKey: QueryKey = ['media', 'library']

export function editorProjectQueryKey(projectId: string): QueryKey {
  return ['projects', 'editor', projectId]
}

export const collectionsQueryKey: QueryKey = ['collections']

export function agentRunQueryKey(runId: string): QueryKey {
  return ['agentruns', runId]
}

export const conversationsQueryKey: QueryKey = ['assistant', 'conversations']

export function conversationQueryKey(conversationId: string): QueryKey {
  return [...conversationsQueryKey, conversationId]
}

export function assistantTurnQueryKey(conversationId: string): QueryKey {
  return ['assistant-turn', conversationId]
}

export const conversationListQueryKey: QueryKey = ['assistant', 'conversation-list']

/** Followed by "project" or "media" and the id. */
export const transcriptsQueryKey: QueryKey = ['transcripts']

/** Followed by "connections", or by "videos" with network and type. */
export const socialsQueryKey: QueryKey = ['socials']

export function socialImportProgressQueryKey(mediaId: string): QueryKey {
  return ['social-imports', 'progress', mediaId]
}

export const calendarQueryKey: QueryKey = ['calendar']
export const republishableQueryKey: QueryKey = ['publications', 'republishable']

export function renderQueryKey(renderId: string): QueryKey {
  return ['renders', renderId]
}

export const creditsQueryKey: QueryKey = ['credits']
export const creditsBalanceQueryKey: QueryKey = ['credits', 'balance']

/** What may have changed while no event reached the page. */
export const CORE_QUERY_KEYS: readonly QueryKey[] = [
  ['media'],
  ['agentruns'],
  ['assistant'],
  ['projects'],
  calendarQueryKey,
  republishableQueryKey,
  collectionsQueryKey,
  transcriptsQueryKey,
  creditsQueryKey,
]
