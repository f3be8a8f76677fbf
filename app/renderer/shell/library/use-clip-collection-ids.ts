/*
 * Finds which collections hold clips by paging through the projects of type CLIP and gathering
 * their collection ids. The result is cached as one set under `clipCollectionsQueryKey`.
 */
import { useQuery } from '@tanstack/react-query'

import { type Domain, useDomain } from '../../foundation/api/index.ts'
import { clipCollectionsQueryKey } from './query-keys.ts'
import { LIST_POLL_MS } from './use-sidebar-collections.ts'

const PAGE_SIZE = 100
const MAX_PAGES = 10

/** The collections that hold clips, or null until they are known. */
export function useClipCollectionIds(isEnabled = true): ReadonlySet<string> | null {
  const { domain } = useDomain()
  const { data } = useQuery({
    queryKey: clipCollectionsQueryKey,
    queryFn: () => readClipCollectionIds(domain),
    enabled: isEnabled,
    // Polls only after a failure, and stops once a read succeeds.
    refetchInterval: ({ state }) => (state.status === 'error' ? LIST_POLL_MS : false),
  })
  return data ?? null
}

async function readClipCollectionIds(domain: Domain): Promise<ReadonlySet<string>> {
  const projects = domain.getProjectsContext()
  const ids = new Set<string>()
  let cursor: string | undefined
  // Reads at most 10 pages of 100, so 1000 projects, even if the service still offers a cursor.
  for (let page = 0; page < MAX_PAGES; page += 1) {
    const answer = await projects.list({ cursor, limit: PAGE_SIZE, type: 'CLIP' })
    for (const { collectionId } of answer.projects) if (collectionId) ids.add(collectionId)
    if (!answer.nextCursor) break
    cursor = answer.nextCursor
  }
  return ids
}
