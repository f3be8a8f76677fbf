import type { EditorDocumentStore, MediaReference } from '@kavrix/editor-document'
import type { MediaOpenError, MissingMediaUse, OpenedMedia } from '@kavrix/engine'
import {
  exportSessionToFile,
  type FileExportRequest,
  type FileExportResult,
} from '@kavrix/engine-export'
import type { CompositionSnapshot } from '@kavrix/engine/planning'
import type { PreviewIntentStore } from '@kavrix/engine/playback'
import type { NativePreview } from '@kavrix/engine/preview'
import { openProjectMedia } from '@kavrix/engine/session'

import type { MediaResolver } from '../media-resolution/index.ts'
import type { CompositionSource } from './composition-source.ts'

export type EditorExportRequest = FileExportRequest

/** The open editor's handle on the engine. */
export type NativeEditorSession = {
  store: EditorDocumentStore
  playback: PreviewIntentStore
  getMedia: () => CompositionSnapshot['media']
  getSnapshot: () => CompositionSnapshot
  importMedia: (reference: MediaReference) => Promise<OpenedMedia>
  /** Looks again for the media that could not be reached. */
  reopenMedia: () => Promise<void>
  playableUrlsOf: (references: readonly MediaReference[]) => Promise<Map<string, string>>
  getMissingMedia: () => readonly MissingMediaUse[]
  export: (request: EditorExportRequest) => Promise<FileExportResult>
  dispose: () => void
} & Pick<PreviewIntentStore, 'getObservation' | 'getState' | 'subscribe'> &
  Pick<
    NativePreview,
    'seek' | 'jump' | 'play' | 'pause' | 'playFor' | 'frame' | 'setView' | 'inspect'
  >

class MediaImportError extends Error {
  override readonly name = 'MediaImportError'
  readonly failure: MediaOpenError

  constructor(failure: MediaOpenError) {
    super(`${failure.code}: ${failure.message}`)
    this.failure = failure
  }
}

type SessionParts = {
  store: EditorDocumentStore
  resolve: MediaResolver
  composition: CompositionSource
  playback: PreviewIntentStore
  preview: NativePreview
  reopenMedia: () => Promise<void>
}

async function importMedia(
  { store, resolve, composition }: SessionParts,
  reference: MediaReference,
  signal: AbortSignal,
): Promise<OpenedMedia> {
  const { id } = reference
  const lookUp = await resolve([reference], { signal })
  const { media, errors } = await openProjectMedia([reference], lookUp, { signal })
  const opened = media.get(id)
  if (errors[0] || !opened) {
    const unopened = { assetId: id, code: 'unresolved-media', message: `Media ${id} did not open` }
    throw new MediaImportError(errors[0] ?? unopened)
  }
  // In this order, so that whoever hears of the new reference finds its medium open.
  composition.addMedia([[id, opened]])
  store.addMedia(reference)
  return opened
}

async function exportToFile(
  { composition, playback, preview }: SessionParts,
  request: EditorExportRequest,
  closed: AbortSignal,
): Promise<FileExportResult> {
  if (closed.aborted) {
    await request.target.abort()
    throw new Error('Native editor session is disposed')
  }
  const isPlaying = playback.getIntent().playing
  // Whatever keeps the preview from its rest, the sound output or a newer command, is not needed here.
  const paused = preview.pause().catch(() => undefined)
  // Only its sound has to end: the picture may come late, as while a timeline's stills are made.
  if (isPlaying) await paused
  preview.inspect()
  try {
    const signal = request.signal ? AbortSignal.any([request.signal, closed]) : closed
    return await exportSessionToFile(composition.getSnapshot(), { ...request, signal })
  } finally {
    if (!closed.aborted) preview.resume()
  }
}

export function createEditorSession(parts: SessionParts): NativeEditorSession {
  const { store, resolve, composition, playback, preview } = parts
  const { seek, jump, play, pause, playFor, frame, setView, inspect } = preview
  const closing = new AbortController()
  const { signal } = closing
  return {
    store,
    playback,
    getMedia: () => composition.getSnapshot().media,
    getSnapshot: composition.getSnapshot,
    importMedia: (reference) => importMedia(parts, reference, signal),
    reopenMedia: parts.reopenMedia,
    async playableUrlsOf(references) {
      const lookUp = await resolve(references, { signal })
      return new Map(
        references.flatMap((reference) => {
          const resolution = lookUp(reference)
          return resolution.missing === undefined ? [[reference.id, resolution.url]] : []
        }),
      )
    },
    getObservation: playback.getObservation,
    getState: playback.getState,
    getMissingMedia: composition.getMissingMedia,
    subscribe: playback.subscribe,
    seek,
    jump,
    play,
    pause,
    playFor,
    frame,
    setView,
    inspect,
    export: (request) => exportToFile(parts, request, signal),
    dispose() {
      closing.abort()
      preview.dispose()
      playback.clearListeners()
    },
  }
}
