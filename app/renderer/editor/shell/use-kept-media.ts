import type { EditorDocumentStore, MediaReference } from '@kavrix/editor-document'
import { useEffect, useEffectEvent, useRef } from 'react'

import type { EditorHost } from '../host/index.ts'
import { backdropMediaIds } from '../media/library/index.ts'

/** By project, until the editor that takes this one's place has opened. */
const leftMedia = new Map<string, MediaReference[]>()

/**
 * An earlier version of the edit knows nothing of what was recorded or added since. What this gives
 * is called before one takes this editor's place: My Media then holds there what it holds here.
 */
export function useKeptMedia(host: EditorHost, store: EditorDocumentStore): () => void {
  const { storageProjectId: projectId, editor } = host
  const isReplaced = useRef(false)

  const takeOver = useEffectEvent(() => {
    const left = leftMedia.get(projectId)
    if (!left) return
    leftMedia.delete(projectId)
    // Whoever undoes it gets the later version back, which knows nothing of what is added here.
    isReplaced.current = true
    const known = new Set(host.document.media.map(({ id }) => id))
    for (const reference of left)
      if (!known.has(reference.id)) host.run(() => host.media.import(reference))
  })
  useEffect(() => {
    if (editor) takeOver()
  }, [editor])

  useEffect(
    () => () => {
      if (!isReplaced.current) return
      const { media, project } = store.getSnapshot().document
      const backdrops = backdropMediaIds(project)
      leftMedia.set(
        projectId,
        media.filter(({ id }) => !backdrops.has(id)),
      )
    },
    [projectId, store],
  )
  return () => void (isReplaced.current = true)
}
