/*
 * Reads the credit balance and the pages of credit history through the query cache. The balance is
 * asked for only where the feature is offered, and its query state is reduced to a few flags that
 * components can branch on.
 */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'

import { hasCreditsActivity, useDomain } from '../../foundation/api/index.ts'
import { hasFeature } from '../../foundation/configuration/index.ts'
import { creditsBalanceQueryKey, creditsQueryKey } from '../../foundation/live-events/index.ts'

const CREDIT_HISTORY_PAGE_SIZE = 20

/** The signed-in person's credits; one request serves every block that shows them. */
export function useCredits() {
  const { domain } = useDomain()
  const isOffered = hasFeature('credits')
  const query = useQuery({
    queryKey: creditsBalanceQueryKey,
    queryFn: () => domain.getCreditsContext().balance(),
    enabled: isOffered,
  })
  // The query can keep data from an earlier success after a later failure; that balance is
  // withheld while the error stands.
  const balance = (isOffered && !query.isError && query.data) || null
  // A new try clears the error at once; its notice stays until an answer has come.
  const isUnavailable = isOffered && balance === null && query.errorUpdateCount > 0
  // At most one holds at a time: a balance, isUnavailable or isLoading. With the feature off, none
  // does.
  return {
    balance,
    isCreditsOn: balance !== null && hasCreditsActivity(balance),
    isUnavailable,
    isLoading: isOffered && balance === null && !isUnavailable,
    isFetching: query.isFetching,
    refetch: query.refetch,
  }
}

export function useCreditHistory(isEnabled = true) {
  const { domain } = useDomain()
  return useInfiniteQuery({
    queryKey: [...creditsQueryKey, 'history'],
    // The first page is asked for with a null cursor, each later one with the cursor its
    // predecessor gave.
    queryFn: ({ pageParam: cursor }) =>
      domain.getCreditsContext().history({ cursor, limit: CREDIT_HISTORY_PAGE_SIZE }),
    initialPageParam: null as string | null,
    // A null or undefined cursor tells the query that there are no more pages.
    getNextPageParam: ({ nextCursor }) => nextCursor,
    enabled: isEnabled,
  })
}
