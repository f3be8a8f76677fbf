import type { EditorDocument } from '../document/index.ts'
import { changeDrafts, readDrafts } from './drafts-database.ts'

/** Unsaved work on this computer. */
export type LocalDraft = {
  projectId: string
  baseRevision: number
  /** The draft session, or the fixed name of another writer. */
  sessionId: string
  document: EditorDocument
  savedAt: number
}

export type LocalDraftKey = Pick<LocalDraft, 'projectId' | 'baseRevision' | 'sessionId'>

export function localDraftKey({ projectId, baseRevision, sessionId }: LocalDraftKey): string {
  return `${projectId}@${baseRevision}@${sessionId}`
}

export async function writeLocalDraft(draft: LocalDraft): Promise<void> {
  await replaceLocalDrafts(draft, [])
}

export async function deleteLocalDraft(
  projectId: string,
  baseRevision: number,
  sessionId: string,
): Promise<void> {
  await removeLocalDrafts([{ projectId, baseRevision, sessionId }])
}

/** Writes a draft and removes others; when it cannot be written, they stay. */
export async function replaceLocalDrafts(
  draft: LocalDraft,
  outdated: readonly LocalDraftKey[],
): Promise<boolean> {
  return succeeds('writing the local draft failed', (drafts) => {
    drafts.put(draft, localDraftKey(draft))
    for (const key of outdated) drafts.delete(localDraftKey(key))
  })
}

export async function removeLocalDrafts(keys: readonly LocalDraftKey[]): Promise<boolean> {
  return succeeds('removing the local draft failed', (drafts) => {
    for (const key of keys) drafts.delete(localDraftKey(key))
  })
}

/** Of every revision, the newest first. */
export async function listLocalDrafts(projectId: string): Promise<LocalDraft[]> {
  const range = IDBKeyRange.bound(`${projectId}@`, `${projectId}@\uffff`)
  const records = await readDrafts(range)
  // Another project's id may go on after an "@" of its own.
  return records
    .filter(isLocalDraft)
    .filter((draft) => draft.projectId === projectId)
    .sort((a, b) => b.savedAt - a.savedAt)
}

/** Deletes what was begun on older revisions, and gives the newest draft of this one. */
export async function pruneLocalDrafts(
  projectId: string,
  baseRevision: number,
): Promise<LocalDraft | undefined> {
  try {
    const drafts = await listLocalDrafts(projectId)
    const outdated = drafts.filter((draft) => draft.baseRevision < baseRevision)
    await changeDrafts((store) => {
      for (const draft of outdated) store.delete(localDraftKey(draft))
    })
    return drafts.find((draft) => draft.baseRevision === baseRevision)
  } catch (error) {
    console.error('[editor drafts] reading the local drafts failed', error)
    return undefined
  }
}

/** Editing goes on whatever the database says, so its failures end here. */
async function succeeds(
  failure: string,
  change: Parameters<typeof changeDrafts>[0],
): Promise<boolean> {
  try {
    await changeDrafts(change)
    return true
  } catch (error) {
    console.error(`[editor drafts] ${failure}`, error)
    return false
  }
}

function isLocalDraft(value: unknown): value is LocalDraft {
  return typeof value === 'object' && value !== null && 'sessionId' in value && 'document' in value
}
