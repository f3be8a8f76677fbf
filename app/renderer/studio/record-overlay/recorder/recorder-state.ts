import type { PixelRect } from '../geometry/index.ts'

export type RecordMode = 'camera' | 'screen' | 'screen_cam'

export type PendingSegment = { blob: Blob; mimeType: string }

export type RecorderState = {
  phase: 'setup' | 'recording' | 'paused'
  /** There is a picture to record. */
  streamsReady: boolean
  camVisible: boolean
  micActive: boolean
  screenActive: boolean
  /** Why the camera did not open. */
  cameraIssue?: 'denied' | 'unavailable'
  selectedCameraId?: string
  selectedMicId?: string
  /** Whole seconds over all segments that were kept. */
  recordingTime: number
  countdown?: number
  /** From the countdown until a segment runs, and from its end until it is held or handed on. */
  isChanging: boolean
  /** What the last pause ended, for as long as it can be deleted or rewound. */
  pendingSegment?: PendingSegment
  pendingSegmentDuration: number
  selectedOverlayPx?: PixelRect
}

export type RecorderStore = ReturnType<typeof createRecorderStore>

export function createRecorderStore(mode: RecordMode) {
  const listeners = new Set<() => void>()
  let state: RecorderState = {
    phase: 'setup',
    streamsReady: false,
    camVisible: mode !== 'screen',
    micActive: true,
    screenActive: false,
    recordingTime: 0,
    isChanging: false,
    pendingSegmentDuration: 0,
  }
  return {
    get: () => state,
    set(fields: Partial<RecorderState>): void {
      const names = Object.keys(fields) as (keyof RecorderState)[]
      if (names.every((name) => fields[name] === state[name])) return
      state = { ...state, ...fields }
      for (const listener of listeners) listener()
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
