import type { CompositionSnapshot } from '@kavrix/engine/planning'
import { createPreviewIntentStore, type PreviewIntentStore } from '@kavrix/engine/playback'
import type { NativePreview, PreviewSource } from '@kavrix/engine/preview'
import type { EngineErrorReporter } from '@kavrix/engine/session'

import { createTracedPreview, type PreviewTrace } from '../../session/index.ts'

export type DocumentPlayer = {
  playback: PreviewIntentStore
  preview: NativePreview
  /** Answers whether it is the first snapshot. */
  show: (snapshot: CompositionSnapshot) => boolean
  dispose: () => void
}

export function createDocumentPlayer(
  reporter: EngineErrorReporter,
  trace: PreviewTrace,
): DocumentPlayer {
  const listeners = new Set<() => void>()
  let current: CompositionSnapshot | undefined
  let revision = 0
  const source: PreviewSource = {
    getSnapshot() {
      if (!current) throw new Error('The document player has no document yet')
      return current
    },
    getRevision: () => revision,
    subscribe(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  const playback = createPreviewIntentStore()
  const preview = createTracedPreview(source, playback, reporter, trace)
  return {
    playback,
    preview,
    show(snapshot) {
      current = snapshot
      revision += 1
      for (const listener of listeners) listener()
      return revision === 1
    },
    dispose() {
      preview.dispose()
      playback.clearListeners()
    },
  }
}
