import type { QueryClient, QueryKey } from '@tanstack/react-query'

const awaited = new WeakSet<object>()

/**
 * Fetches an entry anew. A fetch that is already running may carry an answer from before the
 * change, so it is left to end and one more follows it.
 */
export function refreshQuery(cache: QueryClient, queryKey: QueryKey): void {
  const filter = { queryKey, exact: true }
  const query = cache.getQueryCache().find(filter)
  if (query?.state.fetchStatus !== 'fetching') {
    void cache.invalidateQueries(filter, { cancelRefetch: false })
    return
  }
  if (awaited.has(query)) return
  awaited.add(query)
  const stopWaiting = cache.getQueryCache().subscribe((event) => {
    const isIdle = event.type === 'updated' && query.state.fetchStatus !== 'fetching'
    if (event.query !== query || !(isIdle || event.type === 'removed')) return
    stopWaiting()
    awaited.delete(query)
    // Whoever cancelled the fetch is writing the entry now.
    const hasEnded = event.type === 'updated' && ['success', 'error'].includes(event.action.type)
    queueMicrotask(
      () => void cache.invalidateQueries({ ...filter, refetchType: hasEnded ? 'active' : 'none' }),
    )
  })
}
