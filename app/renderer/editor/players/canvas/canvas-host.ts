import type { EditorDocumentStore, MediaReference } from '@kavrix/editor-document'

import { createDocumentOperations, type EditorHost, type SidePanelId } from '../../host/index.ts'
import { type NativeEditorSession, warnDroppedTransitions } from '../../session/index.ts'

export type OpenPanel = (id: SidePanelId, selectedIds: readonly string[]) => void

export async function importIntoCanvas(
  session: NativeEditorSession | undefined,
  reference: MediaReference,
): Promise<string> {
  if (!session) throw new Error('The canvas is not open')
  const { media } = session.store.getSnapshot().document
  if (!media.some(({ id }) => id === reference.id)) await session.importMedia(reference)
  return reference.id
}

/** The editor's host without what only the whole editor offers: panels, toasts, a library. */
export function createDocumentCanvasControls(
  host: EditorHost,
  store: EditorDocumentStore,
  onOpenPanel: OpenPanel | undefined,
): EditorHost {
  const { editor, selection } = host
  const onDropped = warnDroppedTransitions
  return {
    ...host,
    setApplyToAllFramings: () => {},
    apply: createDocumentOperations({ store, editor, blockingCodes: [], onDropped }).apply,
    media: {
      ...host.media,
      import: (reference) => importIntoCanvas(editor, reference),
      remove() {
        throw new Error('The document canvas does not remove media')
      },
    },
    openPanel: (id) => onOpenPanel?.(id, selection.kind === 'items' ? selection.ids : []),
  }
}
