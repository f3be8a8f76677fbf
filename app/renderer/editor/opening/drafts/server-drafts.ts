/*
 * Finds draft documents on the service that are newer than a given moment. With no local draft
 * that moment is the creation of the revision; with one it is the local save plus a margin. Either
 * way the time of the draft is checked before its document is downloaded, and null means that
 * there is nothing better to restore.
 */
import { type EditorDocument, readEditorDocument } from '@kavrix/editor-document'
import type { LocalDraft } from '@kavrix/editor-document/drafts'

import {
  domainLogger,
  type DraftSession,
  type Project,
  ProjectDocumentUnreadableError,
  ProjectDraftNotFoundError,
  type ProjectsContext,
} from '../../../foundation/api/index.ts'

/** A smaller lead of the service's draft may be a slow upload of older work. */
const DECISIVE_LEAD_MS = 30_000

export type ServerDrafts = Pick<ProjectsContext, 'revision' | 'readDraft' | 'readDocument'>

/**
 * An invalid draft is logged and treated as missing, so it cannot keep the editor from opening.
 */
export function validDraftDocumentOf(value: unknown): EditorDocument | null {
  try {
    return readEditorDocument(value)
  } catch (error) {
    domainLogger.error('[editor drafts] a saved draft is not a valid document', error)
    return null
  }
}

/** Work on this revision that reached the service and never became a revision itself. */
export async function readNewerServerDraft(
  projects: ServerDrafts,
  { projectId, drafts }: Project,
  revision: number,
): Promise<EditorDocument | null> {
  const candidates = drafts?.filter(({ baseRevision }) => baseRevision === revision) ?? []
  if (candidates.length === 0) return null
  const { createdAt } = await projects.revision(projectId, revision)
  // Without a creation time the limit is 0, which any draft dated after 1970 passes.
  const since = createdAt ? Date.parse(createdAt) : 0
  let hasLogged = false
  // The first usable draft in the order of the project's list wins, even if a later one is newer.
  for (const { sessionId } of candidates) {
    try {
      const document = await readDraftSince(projects, projectId, sessionId, since)
      if (document) return document
    } catch (error) {
      if (error instanceof ProjectDraftNotFoundError) continue
      // Any other failure, such as a lost connection, must not look like "no draft", so it ends
      // the search with an error.
      if (!(error instanceof ProjectDocumentUnreadableError)) throw error
      if (!hasLogged) domainLogger.error('[editor drafts] a saved draft could not be read', error)
      hasLogged = true
    }
  }
  return null
}

/** The service's copy of a local draft, where writing on this computer stopped long before it. */
export async function readLaterUploadOf(
  projects: ServerDrafts,
  { projectId, drafts }: Project,
  local: LocalDraft,
  { servedAt, receivedAt }: DraftSession,
): Promise<EditorDocument | null> {
  const isOnService = drafts?.some(({ sessionId }) => sessionId === local.sessionId)
  if (!isOnService) return null
  // Translates the local save time to the service's clock. If that clock is 5 seconds ahead, a
  // draft saved locally at 100,000 ms gives 100,000 + 5,000 + 30,000, so the service's copy must
  // be later than 135,000.
  const clockOffset = servedAt ? Date.parse(servedAt) - receivedAt : 0
  const since = local.savedAt + clockOffset + DECISIVE_LEAD_MS
  try {
    return await readDraftSince(projects, projectId, local.sessionId, since)
  } catch (error) {
    const isLost =
      error instanceof ProjectDraftNotFoundError || error instanceof ProjectDocumentUnreadableError
    // The caller then goes on with the local draft.
    if (isLost) return null
    throw error
  }
}

async function readDraftSince(
  projects: ServerDrafts,
  projectId: string,
  sessionId: string,
  since: number,
): Promise<EditorDocument | null> {
  const { updatedAt, document } = await projects.readDraft(projectId, sessionId)
  // Written as a negation so that a date that cannot be parsed, which compares as NaN, counts as
  // not newer.
  if (!(Date.parse(updatedAt) > since)) return null
  return validDraftDocumentOf(await projects.readDocument(document.url))
}
