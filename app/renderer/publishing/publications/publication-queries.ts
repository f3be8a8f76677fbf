import {
  keepPreviousData,
  type QueryClient,
  queryOptions,
  useQueries,
  useQuery,
} from '@tanstack/react-query'
import { useState } from 'react'

import {
  type Domain,
  type Publication,
  type PublicationDetail,
  type PublicationPlatform,
  useDomain,
} from '../../foundation/api/index.ts'
import { calendarQueryKey } from '../../foundation/live-events/index.ts'
import type { PublishRenderRequest } from './publish-request.ts'
import {
  readScheduledPublications,
  rememberScheduledPublications,
} from './scheduled-publications.ts'

export const CALENDAR_FRESH_MS = 300_000
const LIMITS_FRESH_MS = 30_000
const LIMITS_KEY = ['publications', 'limits']

/** A post as a list had it, with the time of its answer: the post's details may be older. */
export type LoadedPublication = Publication & { loadedAt: number }

function publicationQueryOptions(domain: Domain, id: string) {
  return queryOptions({
    queryKey: [...calendarQueryKey, 'publication', id],
    queryFn: () => domain.getCalendarContext().getPublication(id),
    staleTime: CALENDAR_FRESH_MS,
    retry: false,
  })
}

export function usePublication(id: string, isEnabled = true) {
  const { domain } = useDomain()
  return useQuery({ ...publicationQueryOptions(domain, id), enabled: isEnabled })
}

/** About now without a time. */
export function usePublicationLimits(platform: PublicationPlatform, scheduleAt: string | null) {
  const { domain } = useDomain()
  return useQuery({
    queryKey: [...LIMITS_KEY, platform, scheduleAt],
    queryFn: () =>
      domain.getCalendarContext().getPublicationLimits(platform, scheduleAt ?? undefined),
    staleTime: LIMITS_FRESH_MS,
    placeholderData: keepPreviousData,
  })
}

/** What this device has scheduled of a project and is still waiting to go out. */
export function usePendingScheduledPublications(projectId: string): PublicationDetail[] {
  const { domain } = useDomain()
  const [stored] = useState(() => readScheduledPublications(projectId))
  return useQueries({
    queries: stored.map(({ id }) => publicationQueryOptions(domain, id)),
    combine: (answers) => answers.flatMap(({ data }) => (data?.status === 'PENDING' ? [data] : [])),
  })
}

/** Sent once and never again by itself: a post cannot be taken back. */
export async function publishRender(
  domain: Domain,
  cache: QueryClient,
  request: PublishRenderRequest,
) {
  try {
    const publications = await domain.getSocialsContext().publishRender(request)
    if (request.scheduleAt) rememberScheduledPublications(request.projectId, publications)
    return publications
  } finally {
    // Also after a failure, of which only the answer may be lost.
    void cache.invalidateQueries({ queryKey: calendarQueryKey })
    void cache.invalidateQueries({ queryKey: LIMITS_KEY })
  }
}
