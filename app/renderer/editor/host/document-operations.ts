import {
  type DroppedTransition,
  type EditorDocument,
  type EditorDocumentStore,
  type MediaReference,
  type MediaSource,
  type ProjectEdit,
  removeMediaClips,
} from '@kavrix/editor-document'

import type { NativeEditorSession } from '../session/index.ts'

type Collaborators = {
  store: EditorDocumentStore
  editor: NativeEditorSession | undefined
  /** Of a conversion that left something out: saving it would lose that for good. */
  blockingCodes: readonly string[]
  onDropped: (dropped: DroppedTransition[]) => void
  /** Given the document with text that is not applied yet, and nothing once that has ended. */
  onTyped?: (document?: EditorDocument) => void
}

/** Every way in which the host changes the document. */
export function createDocumentOperations({
  store,
  editor,
  blockingCodes,
  onDropped,
  onTyped,
}: Collaborators) {
  function guard(): void {
    if (blockingCodes.length === 0) return
    throw new Error(`Cannot edit an incomplete project import: ${blockingCodes.join(', ')}`)
  }

  function report({ dropped }: { dropped: DroppedTransition[] }): void {
    if (dropped.length > 0) onDropped(dropped)
  }

  return {
    apply(edit: ProjectEdit): void {
      if (!editor) return
      try {
        guard()
        report(store.apply(edit))
      } catch (error) {
        // The gesture that was refused must not go on showing its result.
        store.draft()
        throw error
      }
    },

    draft(edit?: ProjectEdit): void {
      if (!editor) return
      if (edit) guard()
      store.draft(edit)
    },

    keepTyped(edit?: ProjectEdit): void {
      const { document } = store.getSnapshot()
      onTyped?.(edit && { ...document, project: edit(document.project).project })
    },

    async importMedia(reference: MediaReference): Promise<string> {
      if (!editor) throw new Error('The editor is not open')
      guard()
      const { media } = store.getSnapshot().document
      const known = media.find(({ source }) => isSameSource(source, reference.source))
      if (known) {
        // Whoever adds a medium again may have found its lost file.
        const isLost = editor.getMissingMedia().some(({ assetId }) => assetId === known.id)
        if (isLost) await editor.reopenMedia()
        return known.id
      }
      await editor.importMedia(reference)
      return reference.id
    },

    canRemoveMedia: (assetId: string): boolean =>
      store.canRemoveMedia(assetId, (project) => removeMediaClips(project, assetId)),

    removeMedia(assetId: string): void {
      guard()
      report(store.removeMedia(assetId, (project) => removeMediaClips(project, assetId)))
    },
  }
}

function isSameSource(a: MediaSource, b: MediaSource): boolean {
  if (a.type === 'url') return b.type === 'url' && a.url === b.url
  return b.type === a.type && a.contentHash === b.contentHash
}
