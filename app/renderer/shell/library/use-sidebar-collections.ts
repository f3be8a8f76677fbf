import {
  type InfiniteData,
  type QueryClient,
  type QueryKey,
  useInfiniteQuery,
  useQuery,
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

type CollectionPage = PagedResult<CollectionSummary>
export type CollectionPages = InfiniteData<CollectionPage, number>

const PAGE_SIZE = 12
/** How soon a list is asked for again that is still changing or could not be read. */
export const LIST_POLL_MS = 5000

/** The person's collections, newest first, page by page. */
export function useSidebarCollections(isEnabled = true, search = '') {
  const { domain } = useDomain()
  const term = search.trim()
  const queryKey = term ? collectionSearchQueryKey(term) : collectionsQueryKey
  const readPage = (page: number) =>
    domain
      .getCollectionContext()
      .getCollections({ page, limit: PAGE_SIZE, ...(term && { search: term }) })
  const query = useInfiniteQuery({
    queryKey,
    queryFn: ({ pageParam }) => readPage(pageParam),
    initialPageParam: 0,
    getNextPageParam: ({ currentPage, totalPages }) =>
      currentPage < totalPages - 1 ? currentPage + 1 : undefined,
    enabled: isEnabled,
    staleTime: 0,
    refetchOnMount: 'always',
    refetchInterval: ({ state }) => state.status === 'error' && LIST_POLL_MS,
    placeholderData: (previous, previousQuery) =>
      term && previousQuery?.queryKey[1] === 'search' ? onlyMatching(previous, term) : undefined,
  })
  const collections = useMemo<Collection[]>(() => collectionsIn(query.data), [query.data])
  useBuildingPages(queryKey, isEnabled && query.data?.pages.some(isBuilding) === true, readPage)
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

const isBuilding = ({ elements }: CollectionPage) =>
  elements.some((collection) => collection?.status === 'BUILDING')

const idsIn = ({ elements }: CollectionPage) => elements.map((collection) => collection?.id).join()

/** While something is being made, only the pages with it are asked for: the list may be long. */
function useBuildingPages(
  queryKey: QueryKey,
  isEnabled: boolean,
  readPage: (page: number) => Promise<CollectionPage>,
): void {
  const cache = useQueryClient()
  useQuery({
    queryKey: ['building-pages', ...queryKey],
    queryFn: async () => {
      const held = cache.getQueryData<CollectionPages>(queryKey)
      if (!held) return null
      const pages = await Promise.all(
        held.pages.map((page, number) => (isBuilding(page) ? readPage(number) : page)),
      )
      // Whatever has come or gone moves the others from page to page.
      const isSameList = pages.every((page, number) => idsIn(page) === idsIn(held.pages[number]!))
      if (!isSameList) await cache.invalidateQueries({ queryKey, exact: true })
      else if (cache.getQueryData(queryKey) === held)
        cache.setQueryData(queryKey, { ...held, pages })
      return null
    },
    enabled: isEnabled,
    // The list itself has only just been read.
    initialData: null,
    staleTime: LIST_POLL_MS,
    refetchInterval: LIST_POLL_MS,
  })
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
