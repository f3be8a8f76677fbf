import { useMemo, useState } from 'react'

import { useVideoOrientations } from '../../clip-tools/studio/index.ts'
import {
  buildCollectionResults,
  type CollectionResult,
  projectOriginKind,
  projectVideoUrl,
} from '../../features/collection-results/index.ts'
import { storedCollectionOrientation } from './stored-hints.ts'
import type { LoadedCollection } from './use-collection-load.ts'

export function useCollectionResults({ collection, projects }: LoadedCollection) {
  const [stored] = useState(() => storedCollectionOrientation(collection.id))
  const probed = useVideoOrientations(
    projects.flatMap(
      (project) => (projectOriginKind(project) === 'video' && projectVideoUrl(project)) || [],
    ),
  )
  const results = useMemo(
    () =>
      buildCollectionResults(
        projects,
        (project) => probed.get(projectVideoUrl(project) ?? '') ?? stored,
      ),
    [projects, probed, stored],
  )

  const [hiddenIds, setHiddenIds] = useState<readonly string[]>([])
  const keptResults = useMemo(() => {
    const isKept = ({ id }: CollectionResult) => !hiddenIds.includes(id)
    return { edited: results.edited.filter(isKept), clips: results.clips.filter(isKept) }
  }, [results, hiddenIds])

  return {
    results,
    /** Without those that were deleted on this page, whether or not the service knows it yet. */
    keptResults,
    hideResult: (id: string) => setHiddenIds((ids) => [...ids, id]),
    showResult: (id: string) => setHiddenIds((ids) => ids.filter((other) => other !== id)),
  }
}
