/*
 * Holds an editor document with its undo and redo lists, its saved state and an optional draft as
 * variables of one closure. An edit runs on the current project and its result passes the reader
 * before the lists change and a new frozen snapshot reaches the listeners. States share their
 * unchanged parts and are compared by identity. Code that changes the lists or `saved` must do so
 * before it shows a document, because the snapshot takes its flags from them at that moment.
 */
import {
  type EditorDocument,
  type MediaReference,
  readEditedProject,
  readEditorDocument,
  readEditorMediaReference,
} from '../document/index.ts'
import type { EditResult, ProjectEdit } from '../edits/index.ts'
import { compositionDurationTicks } from '../evaluation/index.ts'
import type { Composition } from '../items/index.ts'
import { deepFreeze } from '../structure.ts'
import type { Tick } from '../time.ts'
import { texturesText } from './text-media.ts'

/**
 * Replaced as a whole on a change and not altered in place, so a reader that holds the same object
 * as before has missed nothing.
 */
export type EditorDocumentSnapshot = {
  document: EditorDocument
  /** How many changes were made since the store began; saves do not count. */
  revision: number
  dirty: boolean
  canUndo: boolean
  canRedo: boolean
}

type Listener = () => void

export type EditorDocumentStore = {
  getSnapshot: () => EditorDocumentSnapshot
  /** Shows what an edit would do, or nothing again, without changing the document. */
  draft: (edit?: ProjectEdit) => void
  getDraft: () => Composition | undefined
  subscribeDraft: (listener: Listener) => () => void
  subscribe: (listener: Listener) => () => void
  apply: (edit: ProjectEdit) => EditResult
  /** Adds to the document what belongs to the last edit and came to be known only after it. */
  amend: (change: (project: Composition) => Composition) => void
  addMedia: (reference: MediaReference) => void
  removeMedia: (mediaId: string, edit: ProjectEdit) => EditResult
  /** False when something would miss the medium after the edit, now or after an undo. */
  canRemoveMedia: (mediaId: string, edit: ProjectEdit) => boolean
  replace: (value: unknown) => void
  undo: () => void
  redo: () => void
  /**
   * Rejects when `write` fails; saves that were asked for later still run.
   */
  save: (write: (document: EditorDocument) => unknown) => Promise<void>
  duration: () => Tick
}

/** The one place where a document changes. It never holds one that the reader would refuse. */
export function createEditorDocumentStore(value: unknown): EditorDocumentStore {
  let saved = deepFreeze(readEditorDocument(value))
  let undoable: EditorDocument[] = []
  let redoable: EditorDocument[] = []
  // Reads `saved` and both lists, so it has to come after their declarations.
  let snapshot = snapshotOf(saved, 0)
  let draft: Composition | undefined
  // Lets a save that is still running find out that the document was replaced after it was asked
  // for.
  let replacements = 0
  // The end of the queue of saves. It holds a promise with its failure already caught, so the next
  // save can chain on it.
  let lastSave: Promise<unknown> = Promise.resolve()
  const listeners = new Set<Listener>()
  const draftListeners = new Set<Listener>()

  // Compares the two parts and not the document object. Undoing back to the saved state is
  // therefore clean again, while equal content in new objects counts as a change.
  function isDirty({ project, media }: EditorDocument): boolean {
    return project !== saved.project || media !== saved.media
  }

  function snapshotOf(document: EditorDocument, revision: number): EditorDocumentSnapshot {
    return {
      document,
      revision,
      dirty: isDirty(document),
      canUndo: undoable.length > 0,
      canRedo: redoable.length > 0,
    }
  }

  function show(document: EditorDocument): void {
    // The snapshot stands before anyone is told, so a listener that asks for it gets the new one.
    snapshot = snapshotOf(deepFreeze(document), snapshot.revision + 1)
    notify(listeners)
  }

  function commit(document: EditorDocument): void {
    show(document)
    setDraft(undefined)
  }

  function setDraft(next: Composition | undefined): void {
    // Without this, each commit would tell the draft listeners about a draft that was not there.
    if (next === draft) return
    draft = next
    notify(draftListeners)
  }

  /** Goes one step back or forward: what is left can be reached again from the other list. */
  function travel(from: EditorDocument[], to: EditorDocument[]): void {
    const target = from.pop()
    // With nothing to travel to, the revision and the draft stay as they are and no listener is
    // called.
    if (!target) return
    to.push(snapshot.document)
    commit(target)
  }

  /** The document and its history as a removal would leave them. */
  function withoutMedia(mediaId: string, edit: ProjectEdit) {
    const removeFrom = changeCatalogues((media) => media.filter(({ id }) => id !== mediaId))
    const searched = new Set<object>()
    const dropped: EditResult['dropped'][] = []
    // Runs the edit on one state and reads the result against the catalogue without the medium, so
    // a project that still needs it throws. With two states to undo and one to redo, the edit runs
    // four times.
    const remove = (document: EditorDocument): EditorDocument => {
      const edited = edit(document.project)
      const remaining = removeFrom(document)
      const project = readEditedProject(edited.project, remaining.media)
      if (texturesText(project, mediaId, searched)) {
        throw new Error(`Missing text background media: ${mediaId}`)
      }
      dropped.push(edited.dropped)
      return deepFreeze({ ...remaining, project })
    }
    // Has to come before the two lists, because `dropped[0]` below is taken as the result for the
    // current document.
    const current = remove(snapshot.document)
    const [undoLeft, redoLeft] = [undoable.map(remove), redoable.map(remove)]
    return { current, undoLeft, redoLeft, dropped: dropped[0]! }
  }

  return {
    getSnapshot: () => snapshot,
    // Starts from the committed project, so drafts replace each other and do not add up. Without
    // an edit the whole chain gives undefined, which ends the draft.
    draft: (edit) => setDraft(edit?.(snapshot.document.project).project),
    getDraft: () => draft,
    subscribeDraft: (listener) => subscribeTo(draftListeners, listener),
    subscribe: (listener) => subscribeTo(listeners, listener),

    apply(edit) {
      const { document } = snapshot
      const edited = edit(document.project)
      const project = readEditedProject(edited.project, document.media)
      // The edit and the reader have both succeeded by now, so a refusal leaves the history as it
      // was.
      undoable.push(document)
      redoable = []
      commit({ ...document, project })
      return { project, dropped: edited.dropped }
    },

    amend(change) {
      const { document } = snapshot
      // Uses `show` and not `commit`: the draft stays, and neither list changes, so one undo takes
      // back the edit together with its amendment.
      show({ ...document, project: readEditedProject(change(document.project), document.media) })
    },

    addMedia(reference) {
      const read = readEditorMediaReference(reference)
      const { document } = snapshot
      if (document.media.some(({ id }) => id === read.id)) {
        throw new Error(`Media ${read.id} is already in the project`)
      }
      const addTo = changeCatalogues((media) => [...media, read])
      // Past and future states get the medium too, so an undo cannot take it away. The addition is
      // no step of its own.
      undoable = undoable.map(addTo)
      redoable = redoable.map(addTo)
      commit(addTo(document))
    },

    removeMedia(mediaId, edit) {
      // Works out every state before anything is assigned, so a throw in any of them leaves the
      // store unchanged.
      const { current, undoLeft, redoLeft, dropped } = withoutMedia(mediaId, edit)
      undoable = undoLeft
      redoable = redoLeft
      commit(current)
      return { project: current.project, dropped }
    },

    canRemoveMedia(mediaId, edit) {
      try {
        // Does the full work of a removal and throws the result away. An error from the edit
        // itself also counts as a no.
        withoutMedia(mediaId, edit)
        return true
      } catch {
        return false
      }
    },

    replace(next) {
      const document = deepFreeze(readEditorDocument(next))
      undoable = []
      redoable = []
      // Must be set before the commit, or the new document would show as dirty.
      saved = document
      replacements++
      commit(document)
    },

    undo: () => travel(undoable, redoable),
    redo: () => travel(redoable, undoable),

    save(write) {
      // Taken at the call and not when the write begins, so edits made while the save waits in the
      // queue are not written by it.
      const { document } = snapshot
      const replacementsThen = replacements
      const save = lastSave.then(async () => {
        await write(structuredClone(document))
        // A document that was replaced meanwhile says nothing about the one that stands now.
        if (replacementsThen !== replacements) return
        saved = document
        const dirty = isDirty(snapshot.document)
        // A save is announced just when it changes the flag. If A was written while B is current,
        // the store stays dirty and no listener is called.
        if (dirty === snapshot.dirty) return
        snapshot = { ...snapshot, dirty }
        notify(listeners)
      })
      // Catches the failure for the queue alone; the caller gets the promise that still rejects.
      lastSave = save.catch(() => undefined)
      return save
    },

    duration: () => compositionDurationTicks(snapshot.document.project),
  }
}

/**
 * Listeners form a set, so a function that subscribes twice is called once per change, and either
 * returned function removes it.
 */
function subscribeTo(listeners: Set<Listener>, listener: Listener): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

function notify(listeners: ReadonlySet<Listener>): void {
  for (const listener of listeners) listener()
}

/** Documents that shared a catalogue share the changed one too. */
function changeCatalogues(change: (media: MediaReference[]) => MediaReference[]) {
  // Keyed by the old array itself: three states with one catalogue lead to one call of `change`
  // and share its result.
  const changed = new Map<MediaReference[], MediaReference[]>()
  return (document: EditorDocument): EditorDocument => {
    const media = changed.get(document.media) ?? change(document.media)
    changed.set(document.media, media)
    return deepFreeze({ ...document, media })
  }
}
