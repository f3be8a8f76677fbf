import { useQueryState } from 'nuqs'
import { useState } from 'react'

import {
  allResultsOf,
  type CollectionResult,
  type CollectionResults,
  findResultById,
  findResultByProject,
  isReadyResult,
} from '../../features/collection-results/index.ts'

/** The selected result lives in the address, so Back returns to the one before. */
export function useResultSelection(results: CollectionResults) {
  const [clipId, setClipId] = useQueryState('clip', { history: 'push' })
  const [editorProjectId] = useQueryState('editor')
  const [touchedIds, setTouchedIds] = useState<readonly string[]>([])

  // A new clip may come first in the list; it must not take the stage from the one that plays.
  const [openedWithId, setOpenedWithId] = useState<string | null>(null)
  const fallback: CollectionResult | undefined =
    findResultByProject(results, editorProjectId) ??
    findResultById(results, openedWithId) ??
    allResultsOf(results)[0]
  if (!openedWithId && fallback && isReadyResult(fallback)) setOpenedWithId(fallback.id)

  function select(id: string, { keepsOrder = false } = {}): void {
    if (id !== clipId) void setClipId(id)
    if (!keepsOrder) setTouchedIds((ids) => [id, ...ids.filter((other) => other !== id)])
  }
  const selected: CollectionResult | null = findResultById(results, clipId) ?? fallback ?? null
  return { selected, select, touchedIds }
}
