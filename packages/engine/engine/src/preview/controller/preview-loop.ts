import type { Tick } from '@kavrix/editor-document'

import type { Size } from '../../compositor/index.ts'
import type { CompositionSnapshot } from '../../planning/index.ts'
import type { PictureResult, PlaybackResult, PreviewIntentStore } from '../intent/index.ts'
import { beginPreviewPass, endPreviewPass } from '../passes.ts'
import { drawPicture, drawStill } from '../pictures/index.ts'
import { preparePlaybackAudio, updatePlayback } from '../playback/index.ts'
import type { PictureOutput, PreviewPlayback, PreviewRuntime } from '../runtime/index.ts'
import type { PreviewCallbacks, PreviewSource, PreviewView } from './native-preview.ts'

export const EDITOR_PREVIEW_ID = 'editor'

/** What a preview draws at every animation frame, and what came of it. */
export type PreviewLoop = {
  readonly source: PreviewSource
  readonly store: PreviewIntentStore
  readonly callbacks: PreviewCallbacks
  readonly runtime: PreviewRuntime
  readonly playback: PreviewPlayback
  output?: HTMLCanvasElement
  readonly views: Map<string, { view: PreviewView; result?: PictureResult }>
  lastSnapshot?: CompositionSnapshot
  /** Passes in which the output had an image. */
  frames: number
  /** Only while a play is measured. */
  presented?: Tick[]
  frameRequest?: number
  disposed: boolean
}

const clientSizeOf = (output: PictureOutput | undefined): Size | undefined => {
  if (!output || !('clientWidth' in output)) return undefined
  const { clientWidth: width, clientHeight: height } = output
  return width > 0 && height > 0 ? { width, height } : undefined
}

const drawViews = (loop: PreviewLoop, sizes: (Size | undefined)[], playback: PlaybackResult) => {
  const { runtime, callbacks } = loop
  const playing = playback.status !== 'paused'
  // Filling a timeline's filmstrips takes the decoders and the thread that playing waits for.
  const isPostponed = playback.status === 'buffering' && playback.errors.length === 0
  for (const [index, [id, entry]] of [...loop.views].entries()) {
    const { output, time } = entry.view
    const snapshot = entry.view.getSnapshot()
    const request = { id, snapshot, size: sizes[index] ?? snapshot.project.display }
    entry.result =
      time === 'playhead'
        ? drawPicture(runtime, output, { ...request, ticks: playback.ticks, playing })
        : drawStill(runtime, output, {
            ...request,
            ticks: time.stillTicks,
            place: time.place,
            isPostponed,
          })
    callbacks.onViewDrawn?.(entry.view, entry.result)
    callbacks.onErrors?.(entry.result.errors)
  }
}

const noteFrame = (loop: PreviewLoop, picture: PictureResult, playback: PlaybackResult): void => {
  if (picture.image) loop.frames += 1
  const { ticks, status } = playback
  const isNew = picture.ready && status === 'playing' && loop.presented?.at(-1) !== ticks
  if (isNew) loop.presented?.push(ticks)
}

/** The first sound of a project that plays already: its Play found nothing to unlock. */
const unlockAddedSound = (
  { runtime, playback, store }: PreviewLoop,
  added: CompositionSnapshot,
) => {
  if (playback.audio || !store.getIntent().playing) return
  preparePlaybackAudio(runtime, playback, added).catch((error: unknown) => {
    if (!runtime.disposed) store.fail(error)
  })
}

const takeSnapshot = (loop: PreviewLoop): CompositionSnapshot => {
  const { store } = loop
  const snapshot = loop.source.getSnapshot()
  if (snapshot === loop.lastSnapshot) return snapshot
  loop.lastSnapshot = snapshot
  // Having played to the end is a pause: an edit that lengthens the project must not play on.
  if (store.getResult()?.playback.ended) store.setPlaying(false)
  unlockAddedSound(loop, snapshot)
  return snapshot
}

export const runPass = (loop: PreviewLoop, time: number): void => {
  const { runtime, store, output } = loop
  const snapshot = takeSnapshot(loop)
  // Measured before anything is drawn: a resized canvas would force a layout for each view.
  const measured = clientSizeOf(output)
  const viewSizes = [...loop.views.values()].map(
    ({ view }) => view.size ?? clientSizeOf(view.output),
  )
  const pixelRatio = (measured && window.devicePixelRatio) || 1
  beginPreviewPass(runtime, { now: Math.max(time, runtime.lastNow), pixelRatio })
  try {
    const playback = updatePlayback(runtime, loop.playback, { snapshot, intent: store.getIntent() })
    const picture =
      output &&
      drawPicture(runtime, output, {
        id: EDITOR_PREVIEW_ID,
        snapshot,
        size: measured ?? snapshot.project.display,
        ticks: playback.ticks,
        playing: playback.status !== 'paused',
      })
    if (picture) noteFrame(loop, picture, playback)
    const errors = [...playback.errors, ...(picture?.errors ?? [])]
    loop.callbacks.onErrors?.(errors)
    drawViews(loop, viewSizes, playback)
    store.update({ playback, picture, errors })
  } finally {
    if (!runtime.disposed) endPreviewPass(runtime)
  }
}

export const stopLoop = (loop: PreviewLoop): void => {
  if (loop.frameRequest !== undefined) cancelAnimationFrame(loop.frameRequest)
  loop.frameRequest = undefined
}

export const startLoop = (loop: PreviewLoop): void => {
  loop.frameRequest ??= requestAnimationFrame((time) => {
    loop.frameRequest = undefined
    startLoop(loop)
    try {
      runPass(loop, time)
    } catch (error) {
      // The next pass replaces a context that was lost in the middle of this one.
      if (loop.runtime.graphics?.visual.gl.isContextLost()) return
      stopLoop(loop)
      loop.store.fail(error)
      console.error(error)
    }
  })
}
