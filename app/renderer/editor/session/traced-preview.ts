/*
 * Creates a native preview together with a session trace, and returns the preview with a dispose
 * that ends both. The trace starts first and reads the preview through a variable filled in
 * afterwards, so a preview that cannot be created still has its trace ended. Preview errors, an
 * unsupported engine and block cache errors all go to the reporter passed in.
 */
import { onBlockCacheError } from '@kavrix/engine'
import { registerKomikaAxis } from '@kavrix/engine/fonts'
import type { PictureResult, PreviewIntentStore } from '@kavrix/engine/playback'
import {
  createNativePreview,
  EngineUnsupportedError,
  type NativePreview,
  type PreviewSource,
  type PreviewView,
} from '@kavrix/engine/preview'
import { type EngineErrorReporter, startSessionTrace } from '@kavrix/engine/session'

import type { Domain } from '../../foundation/api/index.ts'
import { appEnvironment } from '../../foundation/configuration/index.ts'
import { reportIdentifiers, reportRelease } from '../../foundation/error-reporting/index.ts'
import { tagEngineDevice, warnPreviewErrors } from './engine-log.ts'
import { traceAccountOf } from './trace-account.ts'

registerKomikaAxis()

const STILL_PENDING_CLASS = 'still-pending'

export type PreviewSurface = 'editor' | 'document-player' | 'document-canvas'

export type PreviewTrace = { domain: Domain; surface: PreviewSurface; projectId?: string }

function markPendingStill({ output, time }: PreviewView, { ready }: PictureResult): void {
  // Views that follow the playhead are left unmarked. Others carry the class until a draw reports
  // its picture ready, which takes it off again.
  if (time === 'playhead' || !(output instanceof HTMLCanvasElement)) return
  output.classList.toggle(STILL_PENDING_CLASS, !ready)
}

/** A preview whose errors are reported and whose session is recorded. */
export function createTracedPreview(
  source: PreviewSource,
  playback: PreviewIntentStore,
  reporter: EngineErrorReporter,
  { domain, surface, projectId }: PreviewTrace,
): NativePreview {
  // Undefined until creation succeeds; until then the trace's engine readers answer undefined for
  // audio and null for WebGL.
  let preview: NativePreview | undefined
  const trace = startSessionTrace({
    account: traceAccountOf(domain),
    app: {
      release: reportRelease(),
      environment: appEnvironment(),
      errorReporting: reportIdentifiers,
    },
    surface,
    projectId,
    playback,
    project: () => source.getSnapshot().project,
    subscribeProject: source.subscribe,
    engine: { audio: () => preview?.audioOutput(), webgl: () => preview?.webgl() ?? null },
  })
  // One set serves the whole life of the preview and goes along with each batch of errors.
  const warned = new Set<string>()
  try {
    preview = createNativePreview(
      source,
      playback,
      {
        onErrors: (issues) => warnPreviewErrors(issues, warned, reporter),
        onViewDrawn: markPendingStill,
      },
      // Only the editor can replace a missing medium; elsewhere the rest can still be watched.
      { blanksMissingMedia: surface !== 'editor' },
    )
  } catch (error) {
    if (error instanceof EngineUnsupportedError) reporter.engineSupport(error.errors)
    // The caller receives no preview to dispose, so the trace has to end here.
    trace.end()
    throw error
  }
  tagEngineDevice()
  const stopForwarding = onBlockCacheError(reporter.blockCacheError)
  // Kept under its own name because the returned object replaces dispose with one that calls it.
  const disposePreview = preview.dispose
  return {
    ...preview,
    dispose() {
      // The trace reads audio and WebGL from the preview, so it ends while the preview still
      // exists.
      trace.end()
      stopForwarding()
      disposePreview()
    },
  }
}
