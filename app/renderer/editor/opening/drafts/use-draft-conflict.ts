import type { EditorDraftManager } from '@kavrix/editor-document/drafts'
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'

import { useProjectQuery } from '../../../features/clip-documents/index.ts'
import type { Project } from '../../../foundation/api/index.ts'
import { useHasLeaveConditions } from '../../../shell/leave-conditions.ts'

type DraftConflictOptions = {
  project: Project
  draft: EditorDraftManager
  onLoadLatest: () => void
  reportFailure: (what: string, error: unknown) => void
}

/** Answers a revision that somebody else saved: follows it, or asks when there is unsaved work. */
export function useDraftConflict({
  project,
  draft,
  onLoadLatest,
  reportFailure,
}: DraftConflictOptions) {
  const { projectId, headRevision } = project
  const { refetch } = useProjectQuery(projectId)
  const isPromoting = useSyncExternalStore(draft.subscribe, () => draft.getSnapshot().isPromoting)
  const situation = useSyncExternalStore(draft.subscribe, () => {
    const status = draft.getSnapshot()
    if (status.isPromoting || headRevision <= status.baseRevision) return 'current'
    return status.hasUnpromotedChanges ? 'conflict' : 'behind'
  })
  const [dismissedRevision, setDismissedRevision] = useState<number>()
  const [isKeeping, setKeeping] = useState(false)
  // Saving again after closing the question must bring it back, or nothing could be saved.
  if (isPromoting && dismissedRevision !== undefined) setDismissedRevision(undefined)

  const loadLatest = useEffectEvent(onLoadLatest)
  // The newer version opens in a new editor, which would end a recording or an export of this one.
  const isHeld = useHasLeaveConditions()
  useEffect(() => {
    if (situation === 'conflict') draft.markHeadMoved()
    else if (situation === 'behind' && !isHeld) loadLatest()
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- each new head is answered anew
  }, [situation, headRevision, isHeld, draft])

  async function keepMine(): Promise<void> {
    setKeeping(true)
    try {
      const { data } = await refetch()
      if (data) await draft.rebase(data.headRevision)
      await draft.promote('SAVE')
    } catch (error) {
      reportFailure('keeping my version', error)
    }
    setKeeping(false)
  }

  return {
    isAsking: situation === 'conflict' && !isKeeping && dismissedRevision !== headRevision,
    keepMine: () => void keepMine(),
    dismiss: () => setDismissedRevision(headRevision),
  }
}
