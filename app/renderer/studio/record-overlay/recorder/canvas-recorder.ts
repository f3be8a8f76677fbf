import { releaseHiddenVideoPair, createHiddenVideoPair } from '../../../features/capture/index.ts'
import { startSegment } from '../../../features/capture/index.ts'
import type { Orientation } from '../geometry/index.ts'
import { createComposer } from './composer.ts'
import { createRecorderStore, type RecordMode } from './recorder-state.ts'
import { untilScreenIsCurrent } from './screen-latency.ts'
import { createSegmentControls, type SegmentEvents } from './segment-controls.ts'
import { type CaptureDevices, createSourceControls, PLATFORM_DEVICES } from './source-controls.ts'
import { createStagePointer } from './stage-pointer.ts'

export type RecorderEvents = SegmentEvents & {
  /** During a recording, which ends there unless a screen is being recorded too. */
  onCameraLost: (goesOn: boolean) => void
  /** During a recording, which goes on without it. */
  onMicrophoneLost: () => void
}

/** A webcam that is unplugged takes its microphone with it, one shortly after the other. */
const UNPLUGGING_MS = 500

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
    onMicrophoneLost: () => setTimeout(tellOfSilence, UNPLUGGING_MS),
  })
  const composer = createComposer({ ...shared, canvas, orientation })

  async function untilClear(): Promise<void> {
    if (store.get().screenActive) await untilScreenIsCurrent(videos.screen, countdownStepMs / 2)
  }

  function begin() {
    composer.sizeCanvas()
    composer.draw()
    const segment = startSegment(canvas, soundTracks())
    composer.draw()
    return segment
  }

  const segments = createSegmentControls({ ...shared, untilClear, begin, events, countdownStepMs })

  function onCameraLost(): void {
    const { phase, screenActive } = store.get()
    if (phase !== 'recording') return
    if (!screenActive) segments.pauseRecording()
    events().onCameraLost(screenActive)
  }

  function tellOfSilence(): void {
    const { phase, isChanging, micActive } = store.get()
    const isRecording = phase === 'recording' && !isChanging && !closing.signal.aborted
    if (isRecording && !micActive) events().onMicrophoneLost()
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
