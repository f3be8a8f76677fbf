import { useInfiniteQuery } from '@tanstack/react-query'

import { isStockRateLimited, type StockAsset, useDomain } from '../../../foundation/api/index.ts'
import type { TranslationKey } from '../../../foundation/locale/index.ts'

export type StockType = StockAsset['type']

export const stockTypeLabels = {
  IMAGE: 'editor:assets_sidebar.images',
  VIDEO: 'editor:assets_sidebar.videos',
  GIF: 'editor:assets_sidebar.gifs',
} as const satisfies Record<StockType, TranslationKey>

export const defaultStockQueries = { IMAGE: 'nature', VIDEO: 'landscape', GIF: 'cats' }

export const MIN_SEARCH_LENGTH = 3

const MAX_RETRIES = 2
const KEPT_FOR_GOOD = { staleTime: Infinity, gcTime: Infinity }
const KEPT_A_WHILE = { staleTime: 300_000, gcTime: 600_000 }

export function useStockSearchQuery(type: StockType, query: string, limit: number) {
  const { domain } = useDomain()
  return useInfiniteQuery({
    queryKey: ['editor', 'stock', type, query, limit],
    queryFn: ({ pageParam: page, signal }) =>
      domain.getStockContext().search({ type, query, page, limit }, signal),
    initialPageParam: 0,
    getNextPageParam: ({ nextPage }) => nextPage,
    enabled: query.trim().length >= MIN_SEARCH_LENGTH,
    refetchOnMount: false,
    refetchOnWindowFocus: false,
    retry: (failures, error) => failures < MAX_RETRIES && !isStockRateLimited(error),
    retryDelay: (failures) => Math.min(1_000 * 2 ** failures, 30_000),
    ...(query === defaultStockQueries[type] ? KEPT_FOR_GOOD : KEPT_A_WHILE),
  })
}

export const stockKeyOf = ({ provider, id }: StockAsset): string => `${provider}:${id}`

export const aspectRatioOf = ({ width, height }: StockAsset): number =>
  width && height ? width / height : 1
