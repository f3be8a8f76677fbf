/*
 * Applies edits to one project's clip document and holds the result as an unsaved copy until it is
 * a revision. A change starts from the newest copy, is validated, put in the query cache and a
 * local draft, and then scheduled; the scheduler calls back into save. The outcome of a checkpoint
 * decides whether the copy is cleared, moved to another base, dropped or held for the person's
 * choice. A copy left by an earlier page enters the same path through restore, once the head is
 * loaded.
 */
import { deepEqual, type EditorDocument, readEditorDocument } from '@kavrix/editor-document'

import {
  clipQueryKeys,
  type ClipSaveOutcome,
  type ClipSaves,
  flushClipSaves,
  holdClipSave,
  isClipSaveAwaited,
  scheduleClipSave,
} from '../../features/clip-documents/index.ts'
import { domainLogger, type Project } from '../../foundation/api/index.ts'
import { type CheckpointPlace, createCheckpoints } from './checkpoints.ts'
import {
  type ClipDocumentCopy,
  latestSavedClipCopy,
  newestClipCopy,
  rebaseUnsavedCopy,
  unsavedClipCopy,
} from './clip-copies.ts'
import { createLocalCopy } from './local-copy.ts'
import { versionQuestions } from './version-questions.ts'

export type ClipDocumentEdit = (document: EditorDocument) => EditorDocument
/** "save_delayed": the change is kept, and saving it is tried again. */
export type ClipSaveTrouble = 'save_failed' | 'save_delayed'
export type ClipDocumentStore = ReturnType<typeof createClipDocumentStore>

/** Takes one project's changes, and keeps them until the service has them. */
export function createClipDocumentStore(
  place: CheckpointPlace,
  report: (trouble: ClipSaveTrouble) => void,
) {
  const { client, projectId } = place
  const unsavedKey = clipQueryKeys.unsavedDocument(projectId)
  // A copy is told from its successor by identity, and nothing may collect it.
  client.setQueryDefaults(unsavedKey, { structuralSharing: false, gcTime: Infinity })
  const saveCheckpoint = createCheckpoints(place)
  const localCopy = createLocalCopy(projectId)
  const readUnsaved = () => unsavedClipCopy(client, projectId)
  let typed: EditorDocument | undefined
  let hasRestored = false

  const saves: ClipSaves = {
    projectId,
    unsaved: () => readUnsaved()?.document,
    save,
    reportDelay: () => report('save_delayed'),
    release() {
      // Lets a later restore take the draft up again.
      hasRestored = false
      versionQuestions.close(projectId)
      // Written to the cache directly, because setUnsaved would also remove the local draft, and
      // that draft is what is being handed over.
      client.setQueryData(unsavedKey, null)
      return localCopy.writeNow()
    },
  }

  function setUnsaved(next: ClipDocumentCopy | null): void {
    if (next === readUnsaved()) return
    client.setQueryData(unsavedKey, next)
    writeLocalCopy()
  }

  function writeLocalCopy(): void {
    const newest = newestClipCopy(client, projectId)
    // Typed text takes the place of the unsaved document in the draft, on the newest base. It
    // never enters the cache from here, so a save does not include it.
    const copy = typed && newest ? { ...newest, document: typed } : readUnsaved()
    if (copy) localCopy.keep(copy)
    else localCopy.remove()
  }

  /** The document with text that is still being typed is kept here, in case the page dies. */
  function keepTyped(document?: EditorDocument): void {
    if (document === typed) return
    typed = document
    writeLocalCopy()
  }

  // Keeps the content and changes only the base, so the next commit replaces that revision's
  // content with this one.
  function moveUnsavedOnto(baseRevision: number): void {
    const copy = readUnsaved()
    if (copy) setUnsaved({ ...copy, baseRevision })
  }

  async function save(document: EditorDocument): Promise<ClipSaveOutcome> {
    const newest = readUnsaved()!
    // The document may be older than the newest copy, when somebody waits for an earlier change.
    // If 110 is saved while 120 is the newest, the fresh object differs in identity, and 120 stays
    // unsaved on top of the new head.
    const copy = document === newest.document ? newest : { ...newest, document }
    const outcome = await saveCheckpoint(copy)
    switch (outcome.kind) {
      case 'saved':
        // Read again after the wait, as a change may have arrived during the save.
        setUnsaved(rebaseUnsavedCopy(readUnsaved(), copy, outcome.head))
        return { revision: outcome.head }
      case 'behind-own-save':
        moveUnsavedOnto(outcome.head)
        return 'behind'
      case 'head-moved':
        askWhichVersion(outcome.project)
        return 'held'
      case 'refused':
        report('save_failed')
        setUnsaved(rebaseUnsavedCopy(readUnsaved(), copy, null))
        return 'refused'
    }
  }

  function askWhichVersion(project: Project): void {
    const answerBy = (choose: () => void) => () => {
      // Closed before the flush, because that flush can meet yet another moved head and ask anew.
      versionQuestions.close(projectId)
      choose()
      void flushClipSaves(projectId)
    }
    versionQuestions.ask({
      project,
      isAwaited: isClipSaveAwaited(projectId),
      keepMine: answerBy(() => moveUnsavedOnto(project.headRevision)),
      loadLatest: answerBy(() => setUnsaved(null)),
    })
  }

  /** False when the change was refused; the person has then been told. */
  function change(edit: ClipDocumentEdit): boolean {
    try {
      const base = newestClipCopy(client, projectId)
      if (!base) throw new Error('No saved revision of the clip document is loaded')
      const edited = edit(base.document)
      // An edit that returns its input has changed nothing. One that rebuilds an equal document is
      // caught by the comparison below, so neither makes a revision.
      if (edited === base.document) return true
      // Checked before anything is stored: if this throws, the previous copy and its schedule stay
      // as they were.
      const document = readEditorDocument(edited)
      if (deepEqual(document, base.document)) return true
      setUnsaved({ document, baseRevision: base.baseRevision })
      scheduleClipSave(saves)
      return true
    } catch (error) {
      domainLogger.error('Could not apply a change to the clip document', error)
      report('save_failed')
      return false
    }
  }

  async function restoreOver(project: Project, head: EditorDocument): Promise<void> {
    const copy = await localCopy.read()
    // A change made while the draft was being read is newer and wins.
    if (!copy || readUnsaved()) return
    if (deepEqual(copy.document, head)) return localCopy.remove()
    // The draft is already stored locally, so the cache alone is filled.
    client.setQueryData(unsavedKey, copy)
    // A draft on base 2 with head 2 can be saved straight away; on base 1 it would pass over
    // revision 2, so it is held and the person is asked.
    if (copy.baseRevision >= project.headRevision) return scheduleClipSave(saves)
    holdClipSave(saves)
    askWhichVersion(project)
  }

  let restoring = Promise.resolve()

  /** Takes up what an earlier page left unsaved: once, and only when the head is loaded. */
  function restore(project: Project): Promise<void> {
    const saved = latestSavedClipCopy(client, projectId)
    // The flag is set only when the cached revision is the head. A call that comes too early gets
    // the resolved promise and leaves the restore to a later one; calls after that share its
    // promise.
    if (!hasRestored && saved?.baseRevision === project.headRevision) {
      hasRestored = true
      restoring = restoreOver(project, saved.document)
    }
    return restoring
  }

  return { change, keepTyped, restore, writeLocalCopy: localCopy.writeNow }
}
