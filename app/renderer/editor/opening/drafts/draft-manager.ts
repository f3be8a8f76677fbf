/*
 * Builds the draft manager of a project and connects it to the projects service, the query cache
 * and the remembered draft session. A promotion that succeeds updates all of them to the new head
 * revision. One that is refused for a known reason goes to the matching handler and reaches the
 * manager as a `SaveNotAppliedError`, while other errors pass through unchanged.
 */
import {
  EditorDraftManager,
  type EditorDraftOptions,
  type PromotionKind,
  SaveNotAppliedError,
} from '@kavrix/editor-document/drafts'
import type { QueryClient } from '@tanstack/react-query'

import { clipQueryKeys } from '../../../features/clip-documents/index.ts'
import {
  domainLogger,
  InvalidProjectDocumentError,
  type Project,
  ProjectBusyError,
  ProjectHeadMovedError,
  type ProjectsContext,
} from '../../../foundation/api/index.ts'
import { reopenDraftSession } from './draft-sessions.ts'
import type { OpenedDraft } from './open-draft.ts'
import { rememberDraftSession } from './remembered-sessions.ts'

export type DraftFailureHandlers = {
  /** With null when the latest project could not be read. */
  onHeadMoved: (latestHeadRevision: number | null) => void
  onBusy: (kind: PromotionKind) => void
  onDocumentRefused: () => void
}

type DraftContext = {
  projects: ProjectsContext
  cache: QueryClient
  projectId: string
  handlers: DraftFailureHandlers
}

export function createEditorDraftManager(context: DraftContext, opened: OpenedDraft) {
  const { projects, cache, projectId } = context
  return new EditorDraftManager({
    projectId,
    session: opened.session,
    hasRestoredChanges: opened.restored !== null,
    supersededLocalDrafts: opened.supersededLocalDrafts,
    putDraft: projects.putDraft,
    // The manager may get back another session than the one it names, when the service no longer
    // has that one.
    openSession: (revision, sessionId) =>
      reopenDraftSession(projects, projectId, revision, sessionId),
    promote: createDraftPromoter(context),
    // Marks the cached project as stale, so that a query in use fetches it again and learns of the
    // new head.
    onRenewalFoundHeadMoved: () =>
      void cache.invalidateQueries({ queryKey: clipQueryKeys.project(projectId) }),
  })
}

function createDraftPromoter(context: DraftContext): EditorDraftOptions['promote'] {
  const { projects, cache, projectId } = context
  return async ({ sessionId, baseRevision }, kind, document) => {
    try {
      const project = await projects.promoteDraft(projectId, sessionId, { baseRevision, kind })
      const { headRevision } = project
      // The session goes on from the revision it has just made: after promoting from 4 to 5 it is
      // remembered with base 5, and opening revision 5 finds it again.
      rememberDraftSession(projectId, { sessionId, baseRevision: headRevision })
      // Cached before the project, so whoever follows the new head finds its document already
      // there.
      cache.setQueryData(clipQueryKeys.document(projectId, headRevision), document)
      cache.setQueryData(clipQueryKeys.project(projectId), project)
      return headRevision
    } catch (error) {
      // The wrapper tells callers that the person has been informed, so they must not report the
      // failure again.
      throw (await answerRefusal(context, error, kind)) ? new SaveNotAppliedError(error) : error
    }
  }
}

/** Whether the failure is one that the page explains by itself. */
async function answerRefusal(context: DraftContext, error: unknown, kind: PromotionKind) {
  const { cache, projectId, handlers } = context
  if (error instanceof ProjectHeadMovedError) {
    // The head is read first, which also puts the latest project in the cache before the handler
    // runs.
    handlers.onHeadMoved(await readLatestHead(context))
  } else if (error instanceof ProjectBusyError) {
    // Shows the project as processing without waiting for a fetch. It comes before `onBusy`, so
    // the time taken there is not earlier than this write, which therefore cannot pass for newer
    // data.
    cache.setQueryData<Project>(
      clipQueryKeys.project(projectId),
      (project) => project && { ...project, status: 'PROCESSING' },
    )
    handlers.onBusy(kind)
  } else if (error instanceof InvalidProjectDocumentError) {
    handlers.onDocumentRefused()
  } else return false
  return true
}

/**
 * A failure here is logged and becomes null instead of being thrown, so the refusal still counts
 * as answered.
 */
async function readLatestHead({ projects, cache, projectId }: DraftContext) {
  try {
    const project = await projects.get(projectId)
    cache.setQueryData(clipQueryKeys.project(projectId), project)
    return project.headRevision
  } catch (error) {
    domainLogger.error('[editor drafts] reading the latest project failed', error)
    return null
  }
}
