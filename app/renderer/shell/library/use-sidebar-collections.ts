import {
  type InfiniteData,
  type QueryClient,
  useInfiniteQuery,
  useQueryClient,
} from '@tanstack/react-query'
import { useEffect, useMemo, useRef } from 'react'

import { type CollectionSummary, type PagedResult, useDomain } from '../../foundation/api/index.ts'
import { collectionsQueryKey } from '../../foundation/live-events/index.ts'
import {
  collectionProjectsQueryKey,
  collectionQueryKey,
  collectionSearchQueryKey,
} from './query-keys.ts'
import { type Collection, searchMatcher } from './sidebar-item.ts'

export type CollectionPages = InfiniteData<PagedResult<CollectionSummary>, number>

const PAGE_SIZE = 12
/** How soon a list is asked for again that is still changing or could not be read. */
export const LIST_POLL_MS = 5000

/** The person's collections, newest first, page by page. */
export function useSidebarCollections(isEnabled = true, search = '') {
  const { domain } = useDomain()
  const term = search.trim()
  const query = useInfiniteQuery({
    queryKey: term ? collectionSearchQueryKey(term) : collectionsQueryKey,
    queryFn: ({ pageParam }) =>
      domain.getCollectionContext().getCollections({
        page: pageParam,
        limit: PAGE_SIZE,
        ...(term && { search: term }),
      }),
    initialPageParam: 0,
    getNextPageParam: ({ currentPage, totalPages }) =>
      currentPage < totalPages - 1 ? currentPage + 1 : undefined,
    enabled: isEnabled,
    staleTime: 0,
    refetchOnMount: 'always',
    refetchInterval: ({ state }) => {
      const isBuilding = state.data?.pages.some(({ elements }) =>
        elements.some((collection) => collection?.status === 'BUILDING'),
      )
      return isBuilding || state.status === 'error' ? LIST_POLL_MS : false
    },
    placeholderData: (previous, previousQuery) =>
      term && previousQuery?.queryKey[1] === 'search' ? onlyMatching(previous, term) : undefined,
  })
  const collections = useMemo<Collection[]>(() => collectionsIn(query.data), [query.data])
  useRefreshOnStatusChange(collections)
  return { ...query, collections }
}

/** Shows a change that the service has accepted in every list before the lists are asked again. */
export function changeListedCollections(
  cache: QueryClient,
  change: (collections: CollectionSummary[]) => CollectionSummary[],
): void {
  cache.setQueriesData<CollectionPages>(
    { queryKey: collectionsQueryKey },
    (data) =>
      data && {
        ...data,
        pages: data.pages.map((page) => ({ ...page, elements: change(page.elements) })),
      },
  )
}

export function collectionsIn(data: CollectionPages | undefined): CollectionSummary[] {
  const listed = data?.pages.flatMap(({ elements }) => elements).filter(Boolean) ?? []
  // A project made between two pages pushes the last of one onto the next.
  return [...new Map(listed.map((collection) => [collection.id, collection])).values()]
}

/** What the last search found narrows down at once while the service looks for the longer text. */
function onlyMatching(data: CollectionPages | undefined, term: string) {
  const matches = searchMatcher(term)
  return (
    data && {
      ...data,
      pages: data.pages.map((page) => ({
        ...page,
        elements: page.elements.filter(({ name }) => matches(name)),
      })),
    }
  )
}

/** An open page of a collection shows the end of its making as soon as this list does. */
function useRefreshOnStatusChange(collections: readonly Collection[]): void {
  const cache = useQueryClient()
  const lastStatuses = useRef<ReadonlyMap<string, string>>(new Map())
  useEffect(() => {
    const statuses = new Map(collections.map(({ id, status }) => [id, status]))
    for (const [id, status] of statuses) {
      const last = lastStatuses.current.get(id)
      if (last === undefined || last === status) continue
      void cache.invalidateQueries({ queryKey: collectionQueryKey(id) })
      void cache.invalidateQueries({ queryKey: collectionProjectsQueryKey(id) })
    }
    lastStatuses.current = statuses
  }, [collections, cache])
}
