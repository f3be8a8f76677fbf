/*
 * Loads the public caption styles page by page, treats them as fresh for five minutes and adds a
 * flat list of the loaded ones to the query's own result.
 */
import { useInfiniteQuery } from '@tanstack/react-query'
import { useMemo } from 'react'

import { useDomain } from '../../../foundation/api/index.ts'

const PAGE_SIZE = 50
const FRESH_MS = 300_000

export function usePublicCaptionStyles() {
  const { domain } = useDomain()
  const query = useInfiniteQuery({
    queryKey: ['caption-styles', 'infinite'],
    queryFn: ({ pageParam: page }) =>
      domain.getCaptionsContext().getPublicCaptionStyles({ page, limit: PAGE_SIZE }),
    initialPageParam: 0,
    // Pages count from 0: of three, page 2 is the last and returns undefined.
    getNextPageParam: ({ currentPage, totalPages }) =>
      currentPage < totalPages - 1 ? currentPage + 1 : undefined,
    staleTime: FRESH_MS,
  })
  const pages = query.data?.pages
  const styles = useMemo(() => pages?.flatMap(({ elements }) => elements) ?? [], [pages])
  return { ...query, styles }
}
