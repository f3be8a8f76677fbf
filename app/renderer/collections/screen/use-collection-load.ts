import { useQuery, useQueryClient } from '@tanstack/react-query'

import {
  ApiError,
  type CollectionSummary,
  type Domain,
  isProjectInProgress,
  isProjectSettled,
  type ProjectSummary,
  useDomain,
} from '../../foundation/api/index.ts'
import { collectionProjectsQueryKey, collectionQueryKey } from '../../shell/library/index.ts'

export type LoadedCollection = { collection: CollectionSummary; projects: ProjectSummary[] }

export type CollectionLoad =
  | { status: 'loading' | 'missing' }
  | { status: 'failed'; retry: () => void }
  | ({ status: 'ready' } & LoadedCollection)

/** What a collection's page begins with; each visit loads it once. */
export function useCollectionLoad(collectionId: string): CollectionLoad {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { data, isError, refetch } = useQuery({
    queryKey: [...collectionQueryKey(collectionId), 'route'],
    queryFn: async () => {
      const loaded = await loadCollection(domain, collectionId)
      // What an earlier visit has left would stand in place of these answers.
      for (const keyOf of [collectionQueryKey, collectionProjectsQueryKey]) {
        cache.removeQueries({ queryKey: keyOf(collectionId), exact: true, type: 'inactive' })
      }
      return loaded
    },
    // Whatever refreshes the collection must not load the open page again.
    staleTime: 'static',
    gcTime: 0,
  })
  if (data) return { status: 'ready', ...data }
  if (data === null) return { status: 'missing' }
  return isError ? { status: 'failed', retry: () => void refetch() } : { status: 'loading' }
}

async function loadCollection(domain: Domain, id: string): Promise<LoadedCollection | null> {
  const [collection, projects] = await Promise.all([
    domain
      .getCollectionContext()
      .getCollectionById(id)
      .catch((error: unknown) => {
        if (error instanceof ApiError && error.status === 404) return null
        throw error
      }),
    domain
      .getProjectContext()
      .getProjects({ folderId: id })
      .then(({ elements }) => elements)
      .catch(() => []),
  ])
  const usable = projects.filter(
    ({ status }) => isProjectSettled(status) || isProjectInProgress(status),
  )
  return collection && { collection, projects: usable }
}
