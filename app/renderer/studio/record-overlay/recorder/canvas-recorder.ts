import { releaseHiddenVideoPair, createHiddenVideoPair } from '../../../features/capture/index.ts'
import type { Orientation } from '../geometry/index.ts'
import { createComposer } from './composer.ts'
import { createRecorderStore, type RecordMode } from './recorder-state.ts'
import { startSegment } from '../../../features/capture/index.ts'
import { createSegmentControls, type SegmentEvents } from './segment-controls.ts'
import { type CaptureDevices, createSourceControls, PLATFORM_DEVICES } from './source-controls.ts'
import { createStagePointer } from './stage-pointer.ts'

type RecorderOptions = {
  mode: RecordMode
  orientation: Orientation
  /** Asked each time, so that the owner may replace its handlers. */
  events: () => SegmentEvents
  devices?: CaptureDevices
  countdownStepMs?: number
}

export type RecorderEngine = ReturnType<typeof createCanvasRecorder>

/** Draws camera and screen into one canvas, and records it in segments with their mixed sound. */
export function createCanvasRecorder(options: RecorderOptions) {
  const { mode, orientation, events, devices = PLATFORM_DEVICES, countdownStepMs = 900 } = options
  const closing = new AbortController()
  const canvas = document.createElement('canvas')
  const store = createRecorderStore(mode)
  const videos = createHiddenVideoPair()
  const shared = { store, videos, closed: closing.signal }
  const { soundTracks, ...sources } = createSourceControls({ ...shared, mode, devices })
  const composer = createComposer({ ...shared, canvas, orientation })

  function begin() {
    composer.sizeCanvas()
    const segment = startSegment(canvas, soundTracks())
    composer.draw()
    return segment
  }

  return {
    canvas,
    getState: store.get,
    subscribe: store.subscribe,
    setLook: composer.setLook,
    ...sources,
    ...createSegmentControls({ ...shared, begin, events, countdownStepMs }),
    ...createStagePointer(composer, store),
    /** What was not handed on is dropped. */
    cleanup(): void {
      closing.abort()
      releaseHiddenVideoPair(videos)
    },
  }
}
