import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'

import { useDomain } from '../../foundation/api/index.ts'
import { collectionProjectsQueryKey, collectionQueryKey } from '../../shell/library/index.ts'
import { collectionPollingState } from './polling-state.ts'
import type { LoadedCollection } from './use-collection-load.ts'

const POLL_MS = 5000
const SETTLE_MS = 3 * POLL_MS

/**
 * Keeps a collection fresh while anything in it moves. Its list stands still while it is being
 * built, and it counts as finished only together with a list that was read after that.
 */
export function useCollectionPolling(initial: LoadedCollection): LoadedCollection {
  const { collectionQuery, projectsQuery } = usePolledQueries(initial)
  const { data: collection } = collectionQuery
  const { data: projects, refetch: refetchProjects } = projectsQuery
  const [held, setHeld] = useState<LoadedCollection | null>(null)

  const isBuilding = collection.status === 'BUILDING'
  const projectsReadAt = Math.max(projectsQuery.dataUpdatedAt, projectsQuery.errorUpdatedAt)
  const isSettling = !isBuilding && held !== null && projectsReadAt < collectionQuery.dataUpdatedAt
  if (isBuilding && held?.collection !== collection) {
    setHeld({ collection, projects: held?.projects ?? projects })
  }
  if (held && !isBuilding && !isSettling) setHeld(null)

  useEffect(() => {
    if (!isSettling) return
    void refetchProjects()
    const timer = setTimeout(() => setHeld(null), SETTLE_MS)
    return () => clearTimeout(timer)
  }, [isSettling, refetchProjects])

  return held ?? { collection, projects }
}

function usePolledQueries(initial: LoadedCollection) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { id } = initial.collection
  const collectionKey = collectionQueryKey(id)
  const projectsKey = collectionProjectsQueryKey(id)
  const isActive = () =>
    collectionPollingState(cache.getQueryData(collectionKey), cache.getQueryData(projectsKey)) ===
    'active'
  const polling = {
    initialDataUpdatedAt: 0,
    staleTime: 0,
    refetchOnMount: 'always',
    refetchOnWindowFocus: false,
    refetchInterval: () => isActive() && POLL_MS,
    refetchIntervalInBackground: true,
  } as const

  const collectionQuery = useQuery({
    ...polling,
    queryKey: collectionKey,
    queryFn: () => domain.getCollectionContext().getCollectionById(id),
    initialData: initial.collection,
  })
  const projectsQuery = useQuery({
    ...polling,
    queryKey: projectsKey,
    queryFn: async () => (await domain.getProjectContext().getProjects({ folderId: id })).elements,
    initialData: initial.projects,
  })
  return { collectionQuery, projectsQuery }
}
