import { releaseHiddenVideoPair, createHiddenVideoPair } from '../../../features/capture/index.ts'
import { startSegment } from '../../../features/capture/index.ts'
import type { Orientation } from '../geometry/index.ts'
import { createComposer } from './composer.ts'
import { createRecorderStore, type RecordMode } from './recorder-state.ts'
import { createSegmentControls, type SegmentEvents } from './segment-controls.ts'
import { type CaptureDevices, createSourceControls, PLATFORM_DEVICES } from './source-controls.ts'
import { createStagePointer } from './stage-pointer.ts'

export type RecorderEvents = SegmentEvents & {
  /** During a recording, which ends there unless a screen is being recorded too. */
  onCameraLost: (goesOn: boolean) => void
}

type RecorderOptions = {
  mode: RecordMode
  orientation: Orientation
  /** Asked each time, so that the owner may replace its handlers. */
  events: () => RecorderEvents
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
  const { soundTracks, ...sources } = createSourceControls({
    ...shared,
    mode,
    devices,
    onCameraLost,
  })
  const composer = createComposer({ ...shared, canvas, orientation })

  function begin() {
    composer.sizeCanvas()
    const segment = startSegment(canvas, soundTracks())
    composer.draw()
    return segment
  }

  const segments = createSegmentControls({ ...shared, begin, events, countdownStepMs })

  function onCameraLost(): void {
    const { phase, screenActive } = store.get()
    if (phase !== 'recording') return
    if (!screenActive) segments.pauseRecording()
    events().onCameraLost(screenActive)
  }

  return {
    canvas,
    getState: store.get,
    subscribe: store.subscribe,
    setLook: composer.setLook,
    ...sources,
    ...segments,
    ...createStagePointer(composer, store),
    /** What was not handed on is dropped. */
    cleanup(): void {
      closing.abort()
      releaseHiddenVideoPair(videos)
    },
  }
}
