/*
 * Opens draft sessions on the service and remembers the latest one for each project. Both ways in
 * first try a session that is already known and fall back to a request without a session id, but
 * they differ in which failures allow that.
 */
import {
  ApiError,
  type DraftSession,
  ProjectDraftNotFoundError,
  type ProjectsContext,
} from '../../../foundation/api/index.ts'
import { rememberDraftSession, rememberedDraftSession } from './remembered-sessions.ts'

type Drafts = Pick<ProjectsContext, 'openDraft'>

/** Goes on with the session that this window used for the revision, when the service still has it. */
export async function openDraftSession(
  projects: Drafts,
  projectId: string,
  revision: number,
): Promise<DraftSession> {
  const known = rememberedDraftSession(projectId)
  // A session remembered for revision 4 is not used to open revision 5.
  if (known?.baseRevision === revision) {
    try {
      return await openAndRemember(projects, projectId, revision, known.sessionId)
    } catch (error) {
      // Only a 4xx answer means that the session was refused. After a network or server failure it
      // may still exist, so the error goes to the caller.
      if (!isClientError(error)) throw error
    }
  }
  return openAndRemember(projects, projectId, revision)
}

export async function reopenDraftSession(
  projects: Drafts,
  projectId: string,
  revision: number,
  sessionId: string,
): Promise<DraftSession> {
  try {
    return await openAndRemember(projects, projectId, revision, sessionId)
  } catch (error) {
    if (!(error instanceof ProjectDraftNotFoundError)) throw error
    return openAndRemember(projects, projectId, revision)
  }
}

export async function openAndRemember(
  projects: Drafts,
  projectId: string,
  revision: number,
  sessionId?: string,
): Promise<DraftSession> {
  const session = await projects.openDraft(projectId, revision, sessionId)
  rememberDraftSession(projectId, session)
  return session
}

function isClientError(error: unknown): boolean {
  // An error of another class may carry the `ApiError` as its cause. A wrapped 404 gives true,
  // while a 503 or a missing status, counted as 0, gives false.
  const refusal = error instanceof ApiError || !(error instanceof Error) ? error : error.cause
  const status = refusal instanceof ApiError ? (refusal.status ?? 0) : 0
  return status >= 400 && status < 500
}
