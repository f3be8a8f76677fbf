/*
 * Ties a draft manager to the React life of the editor and reacts to the outcome of its
 * promotions. A save refused because the project is busy is kept as pending and repeated once
 * fresher project data shows that the processing is over. A moved head is left to the conflict
 * hook, and other failures end in a toast.
 */
import { type PromotionKind, SaveNotAppliedError } from '@kavrix/editor-document/drafts'
import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { offerNewestRevision, useProjectQuery } from '../../../features/clip-documents/index.ts'
import { domainLogger, type Project, useDomain } from '../../../foundation/api/index.ts'
import { createEditorDraftManager } from './draft-manager.ts'
import type { OpenedDraft } from './open-draft.ts'
import { useDraftConflict } from './use-draft-conflict.ts'

/**
 * `since` is the time of the refusal. Only project data fetched after it can show that the project
 * is free again.
 */
type PendingPromotion = { kind: PromotionKind; since: number }

/** Moves the editor to the newest revision; `beforeMoving` runs once that is known. */
export type LoadLatest = (beforeMoving?: () => Promise<void>) => void

export type EditorDraft = ReturnType<typeof useEditorDraft>

/** Runs one draft manager for the life of the caller, and answers what its saves meet. */
export function useEditorDraft(project: Project, opened: OpenedDraft, onLoadLatest: LoadLatest) {
  const { t } = useTranslation('projects')
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { projectId } = project
  const [pending, setPending] = useState<PendingPromotion>()

  const reportFailure = useCallback(
    (what: string, error: unknown) => {
      // The handlers below have already dealt with this one, so a toast here would be a second
      // message.
      if (error instanceof SaveNotAppliedError) return
      domainLogger.error(`[editor drafts] ${what} failed`, error)
      showToast({ status: 'danger', title: t('editor.save_failed') })
    },
    [t],
  )

  // The initialiser runs once per mount, so a later `opened` or `project` does not reach the
  // manager. Callers must mount anew to change them.
  const [draft] = useState(() => {
    const handlers = {
      onHeadMoved(latest: number | null) {
        // A known revision needs no toast, because the conflict hook asks about it.
        if (latest === null) showToast({ status: 'danger', title: t('editor.save_failed') })
      },
      onBusy: (kind: PromotionKind) => setPending({ kind, since: Date.now() }),
      onDocumentRefused: () => showToast({ status: 'danger', title: t('editor.invalid_document') }),
    }
    const projects = domain.getProjectsContext()
    return createEditorDraftManager({ projects, cache, projectId, handlers }, opened)
  })
  useEffect(() => {
    draft.start()
    return () => draft.stop()
  }, [draft])
  useEffect(
    () =>
      offerNewestRevision(projectId, async () => {
        // Awaited before the snapshot is read, so the revision handed over is the one after the
        // checkpoint.
        await draft.promote('CHECKPOINT')
        return draft.getSnapshot().baseRevision
      }),
    [draft, projectId],
  )

  const promote = useEffectEvent((kind: PromotionKind) =>
    draft.promote(kind).catch((error: unknown) => reportFailure('promoting the draft', error)),
  )

  // The person kept their version before the editor opened: it is saved once the editor holds it.
  useEffect(() => {
    if (!opened.isBehindHead) return
    const saveOnce = () => {
      if (!draft.hasUnpromotedChanges()) return
      // Unsubscribes before promoting, because changes of status during the save would call this
      // again and save twice.
      unsubscribe()
      void promote('SAVE')
    }
    const unsubscribe = draft.subscribe(saveOnce)
    // The changes may be there already, in which case no notification might follow.
    saveOnce()
    return unsubscribe
  }, [draft, opened.isBehindHead])

  const isProcessing = project.status === 'PROCESSING'
  const { dataUpdatedAt } = useProjectQuery(projectId)
  const repeated = useRef<PendingPromotion>(undefined)
  useEffect(() => {
    // With a refusal at 1,000, data from 1,000 or earlier is ignored. Data from 1,200 leads to a
    // repeat, unless the project is still processing.
    if (!pending || isProcessing || dataUpdatedAt <= pending.since) return
    // Each refusal is repeated once, even if the project is fetched again while that save is under
    // way.
    if (repeated.current === pending) return
    repeated.current = pending
    void promote(pending.kind).then(() =>
      setPending((held) => (held === pending ? undefined : held)),
    )
  }, [pending, isProcessing, dataUpdatedAt])

  const conflict = useDraftConflict({ project, draft, onLoadLatest, reportFailure })
  return { draft, conflict, isWaitingForAssistant: isProcessing || pending !== undefined }
}
