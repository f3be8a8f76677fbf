/*
 * Reads a media record by id through the query cache and restarts its transcoding. Query and
 * mutation share the key from mediaQueryKey, so a successful retry reaches the components that
 * show the record without fetching it again.
 */
import { queryOptions, useMutation, useQuery, useQueryClient } from '@tanstack/react-query'

import { type Domain, type MediaRecord, useDomain } from '../../foundation/api/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import { mediaQueryKey } from '../../foundation/live-events/index.ts'

export function mediaQueryOptions(domain: Domain, mediaId: string) {
  return queryOptions({
    queryKey: mediaQueryKey(mediaId),
    queryFn: () => domain.getMediaContext().get(mediaId),
  })
}

export function useMediaRecord(mediaId: string | null) {
  const { domain } = useDomain()
  return useQuery({ ...mediaQueryOptions(domain, mediaId ?? ''), enabled: mediaId !== null })
}

/** A mutation over a media id. */
export function useRetryTranscoding() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  return useMutation({
    mutationFn: (mediaId: string) => domain.getMediaContext().retryTranscoding(mediaId),
    onSuccess: (transcoding, mediaId) => {
      // With no record cached the updater returns undefined, which leaves the cache as it is.
      cache.setQueryData<MediaRecord>(
        mediaQueryKey(mediaId),
        (media) => media && { ...media, transcoding },
      )
    },
    onError: (error) => reportError({ error, tags: { uploads: 'retry-transcoding' } }),
  })
}
