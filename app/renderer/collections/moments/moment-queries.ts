import { skipToken, useQuery, useQueryClient } from '@tanstack/react-query'

import { type HighlightMoments, type NewMoment, useDomain } from '../../foundation/api/index.ts'

const FINDING_POLL_MS = 5000

const momentsQueryKey = (mediaId: string) => ['highlights', 'media', mediaId]

export function useMomentsQuery(mediaId: string | undefined) {
  const { domain } = useDomain()
  return useQuery({
    queryKey: momentsQueryKey(mediaId ?? ''),
    queryFn: mediaId ? () => domain.getHighlightsContext().findOfMedia(mediaId) : skipToken,
    refetchInterval: ({ state }) => state.data?.status === 'FINDING' && FINDING_POLL_MS,
  })
}

/** Each change answers all the moments, which take the place of the cached ones. */
export function useMomentChanges({ id }: HighlightMoments) {
  const highlights = useDomain().domain.getHighlightsContext()
  const cache = useQueryClient()
  async function keep(answer: HighlightMoments): Promise<void> {
    const queryKey = momentsQueryKey(answer.mediaId)
    // A poll on its way tells of the time before this change.
    await cache.cancelQueries({ queryKey })
    cache.setQueryData(queryKey, answer)
  }
  return {
    addMoment: (moment: NewMoment) => highlights.addMoment(id, moment).then(keep),
    deleteMoment: (momentId: string) => highlights.deleteMoment(id, momentId).then(keep),
  }
}
