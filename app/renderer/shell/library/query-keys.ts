/*
 * Builds the cache keys that queries and invalidations share. A key that extends
 * `collectionsQueryKey` is reached when that prefix is invalidated.
 */
import type { QueryKey } from '@tanstack/react-query'

import { collectionsQueryKey } from '../../foundation/live-events/index.ts'

export function collectionSearchQueryKey(term: string): QueryKey {
  return [...collectionsQueryKey, 'search', term]
}

export function folderCollectionsQueryKey(folderId: string): QueryKey {
  return [...collectionsQueryKey, 'library-folder', folderId]
}

export const allCollectionsQueryKey: QueryKey = [...collectionsQueryKey, 'all']

/**
 * Does not extend `collectionsQueryKey`, so a rename invalidates this key separately.
 */
export function collectionQueryKey(collectionId: string): QueryKey {
  return ['collection', collectionId]
}

export function collectionProjectsQueryKey(collectionId: string): QueryKey {
  return ['projects', 'folder', collectionId]
}

export const libraryFoldersQueryKey: QueryKey = ['library-folders']

/**
 * Shares the root 'projects' with `collectionProjectsQueryKey`, so invalidating that root reaches
 * both.
 */
export const clipCollectionsQueryKey: QueryKey = ['projects', 'list', 'clip-collections']
