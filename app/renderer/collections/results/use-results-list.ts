import { useMemo } from 'react'

import { useClipsStudio } from '../../clip-tools/studio/index.ts'
import {
  type CollectionResult,
  matchesResultSearch,
  sortClipResults,
} from '../../features/collection-results/index.ts'
import type { ResultAction } from '../cards/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import { filterByTag, tagFilterChips } from './clip-filters.ts'
import { useDeleteResult } from './use-delete-result.ts'

export type ResultsList = ReturnType<typeof useResultsList>

export function useResultsList(screen: CollectionScreen) {
  const { keptResults, search, clipSort, touchedIds, clipFilter } = screen
  const studio = useClipsStudio()
  const deleteResult = useDeleteResult(screen)
  const sorted = useMemo(
    () => sortClipResults(keptResults.clips, clipSort, touchedIds),
    [keptResults.clips, clipSort, touchedIds],
  )
  const matches = (result: CollectionResult) => matchesResultSearch(result, search)
  const edited = keptResults.edited.filter(matches)
  const allClips = sorted.filter(matches)

  const tags = tagFilterChips(sorted)
  const mineCount = filterByTag(sorted, 'mine').length
  // With its last clip a filter loses its chip, and nothing could switch it off again.
  const hasChip = clipFilter === 'mine' ? mineCount > 0 : tags.some(({ tag }) => tag === clipFilter)
  const filter = hasChip ? clipFilter : 'all'

  return {
    edited,
    allClips,
    clips: filterByTag(allClips, filter),
    chips: { value: filter, tags, mineCount, allCount: allClips.length },
    isSearchEmpty: search.trim() !== '' && edited.length + allClips.length === 0,
    createClip: studio?.canCreate ? studio.openCreate : undefined,
    actionsOf,
    handleRowAction: (result: CollectionResult, action: ResultAction) =>
      action === 'delete' ? deleteResult(result) : screen.downloadResult(result),
  }
}

function actionsOf({ status, projectId }: CollectionResult): ResultAction[] {
  const actions: ResultAction[] = status === 'failed' ? [] : ['download']
  return projectId ? [...actions, 'delete'] : actions
}
