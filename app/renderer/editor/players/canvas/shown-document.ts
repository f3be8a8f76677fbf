import {
  deepEqual,
  type EditorDocument,
  type EditorDocumentStore,
  type MediaReference,
} from '@kavrix/editor-document'

type Owner = {
  onChange: (document: EditorDocument) => void
  importMedia: (reference: MediaReference) => Promise<unknown>
  /** For a document whose new media cannot be brought into the open store. */
  startOver: (document: EditorDocument) => void
}

export type ShownDocument = {
  takeIn: (document: EditorDocument) => void
  /** The store's document, or the one that is about to replace it. */
  newest: () => EditorDocument
  stop: () => void
}

/** Keeps a store and its owner in step, without echoing either's changes back. */
export function followShownDocument(
  store: EditorDocumentStore,
  initial: EditorDocument,
  owner: Owner,
): ShownDocument {
  const imports = new Map<string, Promise<unknown>>()
  let source = initial
  let shown = store.getSnapshot().document
  /** The owner's document that is on its way into the store. */
  let replacement: EditorDocument | undefined

  const unsubscribe = store.subscribe(() => {
    const before = shown
    shown = store.getSnapshot().document
    if (!replacement && shown.project !== before.project) owner.onChange(shown)
  })

  function importOnce(reference: MediaReference): Promise<unknown> {
    const { id } = reference
    const pending =
      imports.get(id) ?? owner.importMedia(reference).finally(() => imports.delete(id))
    imports.set(id, pending)
    return pending
  }

  async function replaceWith(document: EditorDocument): Promise<void> {
    replacement = document
    const lacking = document.media.filter(({ id }) => !shown.media.some((held) => held.id === id))
    try {
      if (lacking.length > 0) await Promise.all(lacking.map(importOnce))
      if (replacement === document) store.replace(document)
    } catch {
      if (replacement === document) owner.startOver(document)
    }
    if (replacement === document) replacement = undefined
  }

  return {
    takeIn(document) {
      if (document === source) return
      source = document
      replacement = undefined
      if (!deepEqual(document, shown)) void replaceWith(document)
    },
    newest: () => replacement ?? shown,
    stop() {
      replacement = undefined
      unsubscribe()
    },
  }
}
