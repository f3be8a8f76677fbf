/*
 * Assembles a preview from an engine runtime, a playback and the caller's source and store, and
 * returns its commands as one object. These parts sit in a single mutable `loop`, which the
 * commands and the closures here share. `followSource` listens for edits from creation until
 * disposal. The object only passes on what it is told: drawing happens in the loop, which
 * `resume`, `setOutput` and `setView` can start.
 */
import { checkEngineSupport } from '../../opening/index.ts'
import { restVideoSources } from '../../planning/index.ts'
import type { PreviewIntentStore } from '../intent/index.ts'
import { disposePreviewRuntime } from '../passes.ts'
import { createPlayback, playbackAudioOutput } from '../playback/index.ts'
import { createPreviewRuntime } from '../runtime/index.ts'
import type { PreviewRuntimeOptions } from '../runtime/index.ts'
import {
  captureFrame,
  checkAlive,
  lastFrameTicks,
  moveTo,
  observedTicks,
  pause,
  play,
  playFor,
  readView,
  seek,
} from './commands.ts'
import { EngineUnsupportedError } from './native-preview.ts'
import type { NativePreview, PreviewCallbacks, PreviewSource } from './native-preview.ts'
import { EDITOR_PREVIEW_ID, startLoop, stopLoop } from './preview-loop.ts'
import type { PreviewLoop } from './preview-loop.ts'

const startEngine = (store: PreviewIntentStore, options: PreviewRuntimeOptions) => {
  try {
    // Support is checked before the runtime is created, so an unsupported browser gets a list of
    // what it lacks.
    const lacking = checkEngineSupport()
    if (lacking.length > 0) throw new EngineUnsupportedError(lacking)
    const runtime = createPreviewRuntime(options)
    return { runtime, playback: createPlayback(runtime, EDITOR_PREVIEW_ID) }
  } catch (error) {
    // The failure goes two ways: to whoever watches the store and to the caller.
    store.fail(error)
    throw error
  }
}

/** An edit that leaves the playhead beyond the project brings it to the last frame. */
const followSource = (loop: PreviewLoop): (() => void) => {
  const { source, store } = loop
  let revision = source.getRevision()
  return source.subscribe(() => {
    // A notice without a new revision is no edit and must not move the playhead.
    if (source.getRevision() === revision) return
    revision = source.getRevision()
    const last = lastFrameTicks(loop)
    // With a project cut from three seconds to one at 30 fps, a playhead at 2.5 s goes to 29/30 s
    // and playing stops. A playhead still inside is left alone, playing or not.
    if (observedTicks(loop) > last) store.setPosition(last, false)
  })
}

export const createNativePreview = (
  source: PreviewSource,
  store: PreviewIntentStore,
  callbacks: PreviewCallbacks = {},
  options: PreviewRuntimeOptions = {},
): NativePreview => {
  const { runtime, playback } = startEngine(store, options)
  const parts = { source, store, callbacks, runtime, playback }
  const loop: PreviewLoop = { ...parts, views: new Map(), frames: 0, disposed: false }
  const stopFollowing = followSource(loop)
  const resume = (): void => {
    checkAlive(loop)
    startLoop(loop)
  }
  return {
    seek: (seconds) => seek(loop, seconds),
    // Unlike `seek`, it keeps the play state and does not wait for the picture.
    jump: (seconds) => void moveTo(loop, seconds, store.getIntent().playing),
    play: () => play(loop),
    pause: () => pause(loop),
    playFor: (seconds) => playFor(loop, seconds),
    frame: () => captureFrame(loop),
    setOutput(canvas) {
      // Resuming comes first, so a disposed preview throws before its output changes. Taking the
      // output away is allowed even then.
      if (canvas) resume()
      loop.output = canvas ?? undefined
    },
    setView(id, view) {
      if (id === EDITOR_PREVIEW_ID) throw new Error(`${id} is the editor's own preview`)
      if (!view) return void loop.views.delete(id)
      resume()
      // A fresh entry even for the same view, as `readView` tells a replaced view by the identity
      // of its entry.
      loop.views.set(id, { view })
    },
    readView: (id) => readView(loop, id),
    inspect() {
      stopLoop(loop)
      // The stills of a timeline would go on being decoded, beside whatever the rest is for.
      if (!loop.disposed) restVideoSources(runtime.sources, runtime.lastNow)
    },
    resume,
    audioOutput() {
      const output = loop.disposed ? undefined : playbackAudioOutput(runtime, playback)
      return output && { sampleRate: output.sampleRate, latency: output.latency }
    },
    webgl: () => runtime.graphics?.visual.gl ?? null,
    dispose() {
      if (loop.disposed) return
      // Set before the teardown, so that commands find the preview disposed from here on and a
      // second call returns early.
      loop.disposed = true
      stopLoop(loop)
      stopFollowing()
      disposePreviewRuntime(runtime)
    },
  }
}
