import { type EditorDraftManager, SaveNotAppliedError } from '@kavrix/editor-document/drafts'
import { useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import {
  clipQueryKeys,
  saveNewestRevision,
  useAgentRevision,
} from '../../../features/clip-documents/index.ts'
import {
  type Project,
  ProjectBusyError,
  ProjectHeadMovedError,
  useDomain,
} from '../../../foundation/api/index.ts'
import { hasLeaveConditions } from '../../../shell/leave-conditions.ts'
import type { LoadLatest } from './use-editor-draft.ts'

/** The editor opens anew first, and only then shows what has changed. */
const UNDO_MS = 20_000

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
  const { t } = useTranslation(['projects', 'editor'])
  const { domain } = useDomain()
  const cache = useQueryClient()
  const original = useAgentRevision(project)
  const { projectId } = project
  const queryKey = clipQueryKeys.project(projectId)
  if (original === undefined) return undefined

  async function bringBack(revision: number, baseRevision: number): Promise<void> {
    const projects = domain.getProjectsContext()
    cache.setQueryData(queryKey, await projects.restoreRevision(projectId, revision, baseRevision))
  }

  function offerUndo(own: number): void {
    const undo = async () => bringBack(own, await saveNewestRevision({ domain, cache }, projectId))
    const onClick = () =>
      undo().catch(() => showToast({ status: 'danger', title: t('editor.save_failed') }))
    showToast(
      { title: t('editor.original_restored'), action: { label: t('editor:navbar.undo'), onClick } },
      { id: 'original-restored', position: 'top-center', duration: UNDO_MS },
    )
  }

  return async () => {
    // The edits stay in the project's history, and nothing unsaved is left to be asked about.
    await draft.promote('CHECKPOINT')
    const { baseRevision } = draft.getSnapshot()
    if (baseRevision === original) return
    try {
      await bringBack(original, baseRevision)
      // An editor with a recording or an export doesn't follow by itself. Here it was given up.
      if (hasLeaveConditions()) loadLatest()
      offerUndo(baseRevision)
    } catch (error) {
      const isAnswered = error instanceof ProjectBusyError || error instanceof ProjectHeadMovedError
      if (!isAnswered) throw error
      // With the new record the page says that the assistant is at work, or shows the newer version.
      await cache.invalidateQueries({ queryKey })
      throw new SaveNotAppliedError(error)
    }
  }
}
