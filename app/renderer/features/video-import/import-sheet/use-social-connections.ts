/*
 * Tells for each network whether videos can be imported from it. The fetched list of connections
 * decides, with the user's record as a fallback, and accessOf turns either into one of three
 * levels that the returned functions compare with.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'

import { useDomain } from '../../../foundation/api/index.ts'
import { socialsQueryKey } from '../../../foundation/live-events/index.ts'
import { USER_QUERY_KEY, useUser } from '../../../foundation/session/index.ts'
import { isConnectionActive } from '../../connections/index.ts'
import type { VideoLinkSource } from '../links/index.ts'

/**
 * Starts with socialsQueryKey, so invalidating that shorter key reaches this query too.
 */
const CONNECTIONS_KEY = [...socialsQueryKey, 'connections']

export function useSocialConnections() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { user } = useUser()
  const { data: connections } = useQuery({
    queryKey: CONNECTIONS_KEY,
    // Without retries a failed first fetch leaves the data undefined, and accessOf goes on
    // answering from the user's record.
    queryFn: () => domain.getSocialsContext().listConnections(),
    retry: false,
  })

  /** Until the list is there, the user's record stands in. */
  function accessOf(network: VideoLinkSource): 'none' | 'without-import' | 'import' {
    // This branch never gives 'without-import': an active connection counts as full access until
    // the list says otherwise.
    if (!connections) return isConnectionActive(user?.socialNetworks[network]) ? 'import' : 'none'
    const connection = connections.find((listed) => listed.network === network)
    if (!connection || !isConnectionActive(connection)) return 'none'
    return connection.canImport ? 'import' : 'without-import'
  }

  return {
    isConnected: (network: VideoLinkSource) => accessOf(network) === 'import',
    needsImportPermission: (network: VideoLinkSource) => accessOf(network) === 'without-import',
    // Both queries are invalidated because accessOf may answer from either one.
    refresh: () =>
      Promise.all(
        [USER_QUERY_KEY, CONNECTIONS_KEY].map((queryKey) => cache.invalidateQueries({ queryKey })),
      ),
  }
}
