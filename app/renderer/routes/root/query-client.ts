import { QueryClient } from '@tanstack/react-query'

/**
 * Data changes only through mutations, live events and invalidation. Refetching on mount fetches
 * exactly the entries that were invalidated while no screen showed them, since nothing ages.
 */
export function createAppQueryClient(): QueryClient {
  return new QueryClient({
    defaultOptions: {
      queries: {
        staleTime: Infinity,
        retry: false,
        refetchOnWindowFocus: false,
        refetchOnReconnect: false,
        refetchOnMount: true,
        networkMode: 'always',
      },
      mutations: { retry: false, networkMode: 'always' },
    },
  })
}
