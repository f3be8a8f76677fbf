import { type EditorDraftManager, SaveNotAppliedError } from '@kavrix/editor-document/drafts'
import { useQueryClient } from '@tanstack/react-query'

import { clipQueryKeys, useAgentRevision } from '../../../features/clip-documents/index.ts'
import {
  type Project,
  ProjectBusyError,
  ProjectHeadMovedError,
  useDomain,
} from '../../../foundation/api/index.ts'
import { hasLeaveConditions } from '../../../shell/leave-conditions.ts'
import type { LoadLatest } from './use-editor-draft.ts'

type RestorableProject = { project: Project; draft: EditorDraftManager; loadLatest: LoadLatest }

/**
 * Makes what the assistant last delivered the newest version, which the open editor then follows.
 * Absent for a project that the assistant had no part in.
 */
export function useRestoreOriginal({
  project,
  draft,
  loadLatest,
}: RestorableProject): (() => Promise<void>) | undefined {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const original = useAgentRevision(project)
  const { projectId } = project
  const queryKey = clipQueryKeys.project(projectId)
  if (original === undefined) return undefined

  return async () => {
    // The edits stay in the project's history, and nothing unsaved is left to be asked about.
    await draft.promote('CHECKPOINT')
    const { baseRevision } = draft.getSnapshot()
    if (baseRevision === original) return
    try {
      const projects = domain.getProjectsContext()
      const restored = await projects.restoreRevision(projectId, original, baseRevision)
      cache.setQueryData(queryKey, restored)
      // An editor with a recording or an export doesn't follow by itself. Here it was given up.
      if (hasLeaveConditions()) loadLatest()
    } catch (error) {
      const isAnswered = error instanceof ProjectBusyError || error instanceof ProjectHeadMovedError
      if (!isAnswered) throw error
      // With the new record the page says that the assistant is at work, or shows the newer version.
      await cache.invalidateQueries({ queryKey })
      throw new SaveNotAppliedError(error)
    }
  }
}
