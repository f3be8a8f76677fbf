import { keepPreviousData, type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query'
import { useMemo } from 'react'

import { keptRanges, keptSpan, mainTranscript } from '../../clip-tools/hook/index.ts'
import { wordsInScenes } from '../../clip-tools/hook/suggestions/index.ts'
import {
  clipDocumentQueryOptions,
  projectQueryOptions,
} from '../../features/clip-documents/index.ts'
import {
  allResultsOf,
  type CollectionResult,
  type CollectionResults,
  isReadyResult,
} from '../../features/collection-results/index.ts'
import { type ProjectsContext, useDomain } from '../../foundation/api/index.ts'

type Passage = Pick<CollectionResult, 'sourceRange' | 'excerpt'>

const READ_AT_ONCE = 4

/**
 * The results with what is said in them and where they lie in their video. Only their documents
 * know, so these are read when the list is first searched or put in the order of the video.
 */
export function useSpokenResults(results: CollectionResults, isNeeded: boolean) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const projectIds = allResultsOf(results)
    .flatMap((result) => (isReadyResult(result) && result.projectId) || [])
    .toSorted()
  const { data: passages, isLoading } = useQuery({
    queryKey: ['result-passages', projectIds],
    queryFn: ({ signal }) => readPassages(cache, domain.getProjectsContext(), projectIds, signal),
    enabled: isNeeded,
    // A clip may have been cut since; unchanged documents are still at hand.
    staleTime: 0,
    placeholderData: keepPreviousData,
  })
  const spokenResults = useMemo(() => {
    if (!passages) return results
    const withPassage = (result: CollectionResult): CollectionResult => ({
      ...result,
      ...passages.get(result.projectId ?? ''),
    })
    return { edited: results.edited.map(withPassage), clips: results.clips.map(withPassage) }
  }, [results, passages])
  return { spokenResults, isReadingSpeech: isLoading }
}

async function readPassages(
  cache: QueryClient,
  projects: ProjectsContext,
  projectIds: readonly string[],
  signal: AbortSignal,
): Promise<ReadonlyMap<string, Passage>> {
  const passages = new Map<string, Passage>()
  const waiting = [...projectIds]
  const readOn = async (): Promise<void> => {
    for (let id = waiting.shift(); id && !signal.aborted; id = waiting.shift()) {
      // One that cannot be read is still found by its title.
      const passage = await readPassage(cache, projects, id).catch(() => null)
      if (passage) passages.set(id, passage)
    }
  }
  await Promise.all(Array.from({ length: READ_AT_ONCE }, readOn))
  return passages
}

async function readPassage(
  cache: QueryClient,
  projects: ProjectsContext,
  projectId: string,
): Promise<Passage> {
  const project = await cache.ensureQueryData(projectQueryOptions(projects, projectId))
  const document = await cache.ensureQueryData(
    clipDocumentQueryOptions(projects, project, project.headRevision),
  )
  const span = keptSpan(document)
  const words = wordsInScenes(mainTranscript(document), keptRanges(document))
  return {
    sourceRange: span && { start: span.startTime, end: span.endTime },
    excerpt: words.map(({ text }) => text).join(' '),
  }
}
