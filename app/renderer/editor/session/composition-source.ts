import type { Composition, EditorDocumentStore } from '@kavrix/editor-document'
import { findSilentAudioClips, type MissingMediaUse, type OpenedMedia } from '@kavrix/engine'
import type { CompositionSnapshot } from '@kavrix/engine/planning'
import { missingMediaUsesOf, type PreviewSource } from '@kavrix/engine/preview'

import { warnSilentClips } from './engine-log.ts'

export type CompositionSource = PreviewSource & {
  getMissingMedia: () => readonly MissingMediaUse[]
  addMedia: (entries: Iterable<readonly [string, OpenedMedia]>) => void
}

/** What the engine draws of a store: its draft while there is one, else its document. */
export function createCompositionSnapshot(
  store: EditorDocumentStore,
  openedMedia: ReadonlyMap<string, OpenedMedia>,
  missingMedia: ReadonlyMap<string, string>,
): CompositionSource {
  const silentClipIds = new Set<string>()
  let media = openedMedia
  let current: CompositionSnapshot | undefined

  function snapshotOf(project: Composition): CompositionSnapshot {
    const snapshot = { project, media, missingMedia }
    missingMediaUsesOf(snapshot)
    warnSilentClips(findSilentAudioClips(project, media), silentClipIds)
    return snapshot
  }

  function getSnapshot(): CompositionSnapshot {
    const project = store.getDraft() ?? store.getSnapshot().document.project
    if (current?.project !== project || current.media !== media) current = snapshotOf(project)
    return current
  }

  return {
    getSnapshot,
    getMissingMedia: () => missingMediaUsesOf(getSnapshot()),
    getRevision: () => store.getSnapshot().revision,
    subscribe: store.subscribe,
    addMedia(entries) {
      media = new Map([...media, ...entries])
    },
  }
}
