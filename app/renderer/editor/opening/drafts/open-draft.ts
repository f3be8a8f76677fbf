import { deepEqual, type EditorDocument, readEditorDocument } from '@kavrix/editor-document'
import { listLocalDrafts, type LocalDraft, removeLocalDrafts } from '@kavrix/editor-document/drafts'

import { CLIP_TOOLS_SESSION_ID } from '../../../features/clip-documents/index.ts'
import {
  domainLogger,
  type DraftSession,
  type Project,
  type ProjectsContext,
} from '../../../foundation/api/index.ts'
import { openAndRemember, openDraftSession } from './draft-sessions.ts'
import {
  readLaterUploadOf,
  readNewerServerDraft,
  type ServerDrafts,
  validDraftDocumentOf,
} from './server-drafts.ts'

export type OpenedDraft = {
  session: DraftSession
  /** Unsaved work that differs from the head. */
  restored: EditorDocument | null
  /** That work began from an older revision, so only the person can say which version counts. */
  isBehindHead: boolean
  /** They go once the editor has written a draft of its own. */
  supersededLocalDrafts: readonly LocalDraft[]
}

/** Opens the draft session of a revision and finds the unsaved work to go on with. */
export async function openDraft(
  projects: ServerDrafts & Pick<ProjectsContext, 'openDraft'>,
  project: Project,
  revision: number,
  headDocument: unknown,
): Promise<OpenedDraft> {
  const isHead = sameDocumentAs(headDocument)
  const drafts = await validLocalDraftsOf(project.projectId)
  // A draft that equals the head was saved after all, and with it the writer's earlier ones.
  const saved = drafts.filter((draft) => {
    const newest = drafts.find((other) => isSameWriter(other, draft))!
    return isHead(draft.document) || isHead(newest.document)
  })
  const unsaved = drafts.filter((draft) => !saved.includes(draft))
  const [local] = unsaved
  const superseded = unsaved.filter((draft) => isSameWriter(draft, local!))

  // Under its old session the editor would write over a draft that nothing has replaced.
  const sparesEditorDraft = unsaved.some(
    (draft) => !isClipTools(draft) && !superseded.includes(draft),
  )
  const open = sparesEditorDraft ? openAndRemember : openDraftSession
  const session = await open(projects, project.projectId, revision)
  if (saved.length > 0) await removeLocalDrafts(saved)

  const document = local
    ? ((await readLaterUploadOf(projects, project, local, session)) ?? local.document)
    : await readNewerServerDraft(projects, project, revision)
  const restored = document && !isHead(document) ? document : null
  return {
    session,
    restored,
    isBehindHead: restored !== null && local !== undefined && local.baseRevision < revision,
    supersededLocalDrafts: superseded,
  }
}

async function validLocalDraftsOf(projectId: string): Promise<LocalDraft[]> {
  try {
    return (await listLocalDrafts(projectId)).flatMap((draft) => {
      const document = validDraftDocumentOf(draft.document)
      return document ? { ...draft, document } : []
    })
  } catch (error) {
    domainLogger.error('[editor drafts] reading the local drafts failed', error)
    return []
  }
}

function isClipTools({ sessionId }: LocalDraft): boolean {
  return sessionId === CLIP_TOOLS_SESSION_ID
}

function isSameWriter(a: LocalDraft, b: LocalDraft): boolean {
  return isClipTools(a) === isClipTools(b)
}

/** Compares as stored: neither the order of fields nor an undefined one makes a difference. */
function sameDocumentAs(head: unknown): (document: EditorDocument) => boolean {
  const verdicts = new Map<EditorDocument, boolean>()
  const isSame = (document: EditorDocument) => {
    try {
      return deepEqual(asStored(readEditorDocument(head)), asStored(document))
    } catch {
      return false
    }
  }
  return (document) => {
    if (!verdicts.has(document)) verdicts.set(document, isSame(document))
    return verdicts.get(document)!
  }
}

function asStored(document: EditorDocument): unknown {
  return JSON.parse(JSON.stringify(document))
}
