/*
 * Reads the catalogue through React Query, either as one full list or page by page with a cursor.
 * Both hooks split the caller's options into query settings and a filter, which builds the cache
 * key as well as the request, so a changed filter leads to its own cache entry.
 */
import type { CatalogItem, CatalogPage, CatalogQuery } from '@kavrix/service-records'
import { type InfiniteData, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'

import { useDomain } from '../../../foundation/api/index.ts'

/**
 * Milliseconds: answers count as fresh for five minutes.
 */
const catalogStaleMs = 300_000

type CatalogFilter = Pick<CatalogQuery, 'format' | 'facets' | 'search'>

const catalogQueryKeys = {
  // A missing search and an empty one share a key, since requestOf sends both as undefined.
  items: (kind: string, { format, facets = [], search = '' }: CatalogFilter) =>
    ['catalog', kind, format ?? 'all', facets, search] as const,
  // Extends the items key, so invalidating that prefix reaches the pages too; 'pages' keeps the
  // two data shapes apart in the cache.
  pages: (kind: string, filter: CatalogFilter, limit: number | undefined) =>
    [...catalogQueryKeys.items(kind, filter), 'pages', limit] as const,
}

const requestOf = ({ format, facets, search }: CatalogFilter): CatalogQuery => ({
  format,
  facets,
  search: search || undefined,
})

type Options<Answer, Selected> = CatalogFilter & {
  enabled?: boolean
  select?: (answer: Answer) => Selected
}

export function useCatalogItems<Selected = CatalogItem[]>(
  kind: string,
  { enabled = true, select, ...filter }: Options<CatalogItem[], Selected> = {},
) {
  const { domain } = useDomain()
  return useQuery({
    queryKey: catalogQueryKeys.items(kind, filter),
    queryFn: () => domain.getCatalogContext().listAllItems(kind, requestOf(filter)),
    staleTime: catalogStaleMs,
    enabled,
    select,
  })
}

export function useCatalogPages<Selected = CatalogPage>(
  kind: string,
  options: Options<CatalogPage, Selected> & { limit?: number } = {},
) {
  const { enabled = true, select, limit, ...filter } = options
  const { domain } = useDomain()
  // Keeps its identity while the caller's select does, which spares React Query a new selection on
  // each render.
  const selectPages = useCallback(
    ({ pages, pageParams }: InfiniteData<CatalogPage, string | undefined>) => ({
      pages: pages.map((page) => (select ? select(page) : (page as Selected))),
      pageParams,
    }),
    [select],
  )
  return useInfiniteQuery({
    queryKey: catalogQueryKeys.pages(kind, filter, limit),
    queryFn: ({ pageParam: cursor }) =>
      domain.getCatalogContext().listItems(kind, { ...requestOf(filter), cursor, limit }),
    initialPageParam: undefined as string | undefined,
    // A null cursor becomes undefined, which ends the paging.
    getNextPageParam: ({ nextCursor }) => nextCursor ?? undefined,
    staleTime: catalogStaleMs,
    enabled,
    select: selectPages,
  })
}
