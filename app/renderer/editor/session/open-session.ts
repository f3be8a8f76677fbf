/*
 * Opens a document's media through signed URLs, builds the composition, playback and preview on
 * them, and completes after a seek to 0. Media whose failure may pass are handed to the renewal
 * loop, which adds them to the composition once they open and reports the failures that remain.
 * One abort signal runs through resolving, opening, renewal and the finished session, so aborting
 * it closes whichever stage has been reached.
 */
import type { EditorDocumentStore } from '@kavrix/editor-document'
import { type MediaOpenError, onTraceBreach } from '@kavrix/engine'
import { createPreviewIntentStore } from '@kavrix/engine/playback'
import { isMissingMediaFailure } from '@kavrix/engine/preview'
import {
  createEngineErrorReporter,
  type EngineErrorReporter,
  openProjectMedia,
} from '@kavrix/engine/session'

import { reportError } from '../../foundation/error-reporting/index.ts'
import type { MediaResolver } from '../media-resolution/index.ts'
import { type CompositionSource, createCompositionSnapshot } from './composition-source.ts'
import { createEditorSession, type NativeEditorSession } from './editor-session.ts'
import { logMediaFailures, warnMissingMedia } from './engine-log.ts'
import { createSignedMediaResolver, startMediaRenewal } from './signed-media.ts'
import { createTracedPreview, type PreviewTrace } from './traced-preview.ts'

export type ReportUser = { id: string; email: string }

type Opening = {
  canvas: HTMLCanvasElement
  store: EditorDocumentStore
  resolver: MediaResolver
  trace: PreviewTrace
  user: () => ReportUser | undefined
  onMediaFailures: (failures: readonly MediaOpenError[]) => void
  /** Closes the session, whether it is open yet or not. */
  signal: AbortSignal
}

/**
 * These codes count as reopenable even when the error is not marked retryable.
 */
const ABSENT = new Set(['unresolved-media', 'local-media-missing'])

/** What could not be reached, rather than read: a connection or a moved file may come back. */
const mayOpenLater = ({ code, retryable }: MediaOpenError): boolean =>
  retryable === true || ABSENT.has(code)

type OpenMedia = {
  signed: ReturnType<typeof createSignedMediaResolver>
  composition: CompositionSource
  reporter: EngineErrorReporter
  failures: readonly MediaOpenError[]
}

function startReopening(
  { store, signal, onMediaFailures }: Opening,
  { signed, composition, reporter, ...opened }: OpenMedia,
): () => Promise<void> {
  // Holds the failures still standing. It shrinks as late media open, and the shortened list is
  // what the caller is told.
  let { failures } = opened
  const awaited = new Set(failures.filter(mayOpenLater).map(({ assetId }) => assetId))
  // The renewal passes over ids it has no entry for, so a failed medium must be entered here or it
  // would not be tried again.
  awaited.forEach(signed.retryLater)
  return startMediaRenewal({
    renewal: signed,
    // Read afresh at each renewal: media since removed from the document drop out, while awaited
    // ones stay in although the composition lacks them.
    openedMedia: () =>
      store
        .getSnapshot()
        .document.media.filter(
          ({ id }) => awaited.has(id) || composition.getSnapshot().media.has(id),
        ),
    onRenewed({ media, errors }) {
      logMediaFailures(errors, reporter)
      if (media.size === 0) return
      composition.addMedia(media)
      // Deleting answers true only for an id still awaited, so this one pass both collects and
      // forgets the late ones. With a and b awaited and a and c renewed, late is [a] and b stays
      // awaited; c merely had a new URL.
      const late = [...media.keys()].filter((id) => awaited.delete(id))
      if (late.length === 0) return
      failures = failures.filter(({ assetId }) => !late.includes(assetId))
      onMediaFailures(failures)
    },
    onFailure: (error) => reportError({ error, tags: { surface: 'signed-media-renewal' } }),
    signal,
  })
}

/** Completes when the first picture is shown. */
export async function openEditorSession(opening: Opening): Promise<NativeEditorSession> {
  const { store, trace, user, signal } = opening
  const { media: references } = store.getSnapshot().document
  const { projectId } = trace
  const reporter = createEngineErrorReporter({
    send: reportError,
    projectId,
    user,
    media: references,
  })
  signal.addEventListener('abort', onTraceBreach(reporter.breach))

  const signed = createSignedMediaResolver(opening.resolver)
  const lookUp = await signed.resolve(references, { signal })
  const { media, missingMedia, errors } = await openProjectMedia(references, lookUp, { signal })
  // Stops an opening that was aborted meanwhile before its failures are reported or a preview is
  // created.
  signal.throwIfAborted()
  logMediaFailures(errors, reporter)
  opening.onMediaFailures(errors)

  const composition = createCompositionSnapshot(store, media, missingMedia)
  warnMissingMedia(composition.getMissingMedia(), reporter)
  const playback = createPreviewIntentStore()
  const preview = createTracedPreview(composition, playback, reporter, trace)
  const reopenMedia = startReopening(opening, { signed, composition, reporter, failures: errors })
  const session = createEditorSession({
    store,
    resolve: signed.resolve,
    composition,
    playback,
    preview,
    reopenMedia,
  })
  // Registered before the first seek, so an abort during that seek still disposes the session.
  // Nothing is awaited between the abort check above and this line, which leaves no gap for an
  // abort to go unnoticed.
  signal.addEventListener('abort', session.dispose)
  preview.setOutput(opening.canvas)
  await session.seek(0).catch((error: unknown) => {
    // The editor is the only place where a missing medium can be replaced.
    if (!isMissingMediaFailure(error)) throw error
  })
  return session
}
