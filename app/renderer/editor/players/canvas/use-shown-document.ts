import {
  createEditorDocumentStore,
  type EditorDocument,
  type MediaReference,
} from '@kavrix/editor-document'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { followShownDocument, type ShownDocument } from './shown-document.ts'

/** `source` is the owner's document at the time of opening. */
function openStore(document: EditorDocument, source = document) {
  const store = createEditorDocumentStore(document)
  return { store, media: store.getSnapshot().document.media, source }
}

export function useShownDocument(
  document: EditorDocument,
  onChange: (document: EditorDocument) => void,
  importMedia: (reference: MediaReference) => Promise<unknown>,
) {
  const [{ store, media, source }, setOpened] = useState(() => openStore(document))
  const shown = useRef<ShownDocument>(undefined)
  const tellOwner = useEffectEvent((changed: EditorDocument) => onChange(changed))

  useEffect(() => {
    const following = followShownDocument(store, source, {
      onChange: (changed) => tellOwner(changed),
      importMedia,
      startOver: (next) => setOpened(openStore(next)),
    })
    shown.current = following
    return following.stop
  }, [store, source, importMedia])

  useEffect(() => shown.current?.takeIn(document), [document])

  const reopen = () =>
    setOpened(openStore(shown.current?.newest() ?? store.getSnapshot().document, document))
  return { store, media, reopen }
}
