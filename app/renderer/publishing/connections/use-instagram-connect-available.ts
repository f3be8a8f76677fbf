/*
 * Tells whether Instagram can be offered, and caches a received answer without expiry.
 */
import { useQuery } from '@tanstack/react-query'

import { useDomain } from '../../foundation/api/index.ts'

export function useInstagramConnectAvailable(): boolean {
  const { domain } = useDomain()
  const { data } = useQuery({
    queryKey: ['publications', 'instagram-switched-on'],
    queryFn: () => domain.getSocialsContext().isInstagramSwitchedOn(),
    enabled: domain.config.INSTAGRAM_CLIENT_ID !== '',
    staleTime: Infinity,
    gcTime: Infinity,
    retry: false,
  })
  // Data is undefined while the query is loading, disabled or failed, and that reads as false.
  return data === true
}
