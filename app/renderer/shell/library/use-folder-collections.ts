import { useQueries, type UseQueryResult } from '@tanstack/react-query'
import { useMemo } from 'react'

import { type CollectionContext, useDomain } from '../../foundation/api/index.ts'
import { allCollectionsQueryKey, folderCollectionsQueryKey } from './query-keys.ts'
import type { Collection } from './sidebar-item.ts'
import { type CollectionPages, collectionsIn, LIST_POLL_MS } from './use-sidebar-collections.ts'

const PAGE_SIZE = 100

export type CompletedCollections = {
  collections: readonly Collection[]
  isLoading: boolean
  hasFailed: boolean
  retry: () => void
}

/**
 * The loaded collections and the rest of those in the open folders, or of all. A folder of old
 * projects would otherwise stay empty until the list had been paged back to them.
 */
export function useWithFolderCollections(
  loaded: readonly Collection[],
  openFolderIds: readonly string[],
  parentOf: ReadonlyMap<string, string>,
  areAllWanted = false,
): CompletedCollections {
  const { domain } = useDomain()
  const loadedIds = useMemo(() => new Set(loaded.map(({ id }) => id)), [loaded])
  const incomplete = useMemo(
    () => new Set([...parentOf].filter(([id]) => !loadedIds.has(id)).map(([, folder]) => folder)),
    [parentOf, loadedIds],
  )
  const wanted = openFolderIds.filter((folderId) => incomplete.has(folderId))
  const { read, ...reading } = useQueries({
    queries: (areAllWanted ? [undefined] : wanted).map((folderId) => ({
      queryKey: folderId ? folderCollectionsQueryKey(folderId) : allCollectionsQueryKey,
      queryFn: () => readToEnd(domain.getCollectionContext(), folderId),
      staleTime: 0,
      refetchInterval: ({ state }: { state: { status: string } }) =>
        state.status === 'error' && LIST_POLL_MS,
    })),
    combine,
  })
  const collections = useMemo(() => {
    const missing = new Map(read.filter(({ id }) => !loadedIds.has(id)).map((c) => [c.id, c]))
    return missing.size > 0 ? [...loaded, ...missing.values()] : loaded
  }, [loaded, loadedIds, read])
  return { collections, ...reading }
}

/** How many collections each folder holds, loaded or not. */
export function folderCountsOf(parentOf: ReadonlyMap<string, string>): ReadonlyMap<string, number> {
  const counts = new Map<string, number>()
  for (const folderId of parentOf.values()) counts.set(folderId, (counts.get(folderId) ?? 0) + 1)
  return counts
}

function combine(results: UseQueryResult<CollectionPages>[]) {
  return {
    read: results.flatMap(({ data }) => collectionsIn(data)),
    isLoading: results.some(({ data }) => data === undefined),
    hasFailed: results.some(({ data, errorUpdateCount }) => !data && errorUpdateCount > 0),
    retry: () => results.forEach(({ refetch }) => void refetch()),
  }
}

/** In the form of the other lists, so that a change to those reaches this one too. */
async function readToEnd(
  context: CollectionContext,
  libraryFolderId: string | undefined,
): Promise<CollectionPages> {
  const pages: CollectionPages['pages'] = []
  do {
    pages.push(
      await context.getCollections({ page: pages.length, limit: PAGE_SIZE, libraryFolderId }),
    )
  } while (pages.length < pages.at(-1)!.totalPages)
  return { pages, pageParams: pages.map((_, page) => page) }
}
