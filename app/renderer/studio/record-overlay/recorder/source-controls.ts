/*
 * Turns presses and device events into open or dropped inputs, and mirrors the outcome in the
 * store. Requests for devices run one at a time through alone(), which logs failures and publishes
 * the state afterwards. The first opening goes through openForMode and sets `hasStarted`; until
 * then the store reports no streams as ready, even if the screen is already open. Later presses
 * open, switch or drop single inputs. Aborting `closed` closes them all.
 */
import {
  type HiddenVideoPair,
  deviceIssueOf,
  RECORD_AUDIO_CONSTRAINTS,
  RECORD_CAMERA_CONSTRAINTS,
  RECORD_SCREEN_CONSTRAINTS,
  requestDisplayCapture,
  tuneScreenTrack,
} from '../../../features/capture/index.ts'
import { domainLogger } from '../../../foundation/api/index.ts'
import { createLiveInputs, type InputName } from './live-inputs.ts'
import type { RecorderStore, RecordMode } from './recorder-state.ts'

export type CaptureDevices = {
  getUserMedia: MediaDevices['getUserMedia']
  shareScreen: () => Promise<MediaStream>
}

export const PLATFORM_DEVICES: CaptureDevices = {
  getUserMedia: (constraints) => navigator.mediaDevices.getUserMedia(constraints),
  shareScreen: () => requestDisplayCapture(RECORD_SCREEN_CONSTRAINTS, true),
}

export function logBestEffortFailure(error: unknown): void {
  domainLogger.debug(`A best-effort recording call failed: ${String(error)}`)
}

/**
 * With `exact`, the request fails if that device is missing, instead of quietly opening another.
 * Without an id the platform chooses.
 */
const exactly = (deviceId?: string): MediaTrackConstraints =>
  deviceId === undefined ? {} : { deviceId: { exact: deviceId } }

type SourceOptions = {
  mode: RecordMode
  store: RecorderStore
  videos: HiddenVideoPair
  devices: CaptureDevices
  /** The computer took it away; its last picture is still there. */
  onCameraLost: () => void
  /** Nobody had muted it. */
  onMicrophoneLost: () => void
  closed: AbortSignal
}

/** Opens, switches and drops camera, microphone and screen. */
export function createSourceControls({
  mode,
  store,
  videos,
  devices,
  onCameraLost,
  onMicrophoneLost,
  closed,
}: SourceOptions) {
  const inputs = createLiveInputs(videos, (name) => {
    // Told before drop() below, so that the owner can end the recording while the last picture is
    // still in place.
    if (name === 'webcam') onCameraLost()
    if (name === 'microphone') {
      // Read before drop(), which forgets the id. `ideal` lets another microphone take its place
      // if this one does not come back.
      lostMicrophone = { deviceId: { ideal: inputs.deviceIdOf(name) } }
      if (store.get().micActive) onMicrophoneLost()
    }
    drop(name)
  })
  closed.addEventListener('abort', inputs.close)
  let hasStarted = false
  let isOpening = false
  /** A webcam takes its microphone with it, and brings it back. */
  let lostMicrophone: MediaTrackConstraints | undefined

  function publish(): void {
    store.set({
      streamsReady: hasStarted && (inputs.has('screen') || inputs.has('webcam')),
      screenActive: inputs.has('screen'),
      selectedCameraId: inputs.deviceIdOf('webcam'),
      selectedMicId: inputs.deviceIdOf('microphone'),
    })
  }

  function drop(name: InputName): void {
    inputs.drop(name)
    if (name === 'webcam') store.set({ camVisible: false })
    if (name === 'microphone') store.set({ micActive: false })
    publish()
  }

  /** A second press while a picker is open or a device starts must not open another. */
  async function alone(task: () => Promise<unknown>): Promise<void> {
    // A press in the meantime is ignored, not queued.
    if (isOpening || closed.aborted) return
    isOpening = true
    // Catching here ensures that `isOpening` is released after a failure too; otherwise no device
    // could be opened again.
    await task().catch(logBestEffortFailure)
    isOpening = false
    publish()
  }

  async function openScreen(): Promise<void> {
    const stream = await devices.shareScreen()
    // Sharing may have ended, or the recorder closed, before the first picture came; such a stream
    // is not tuned.
    if (await inputs.use('screen', stream)) await tuneScreenTrack(stream)
  }

  async function openMicrophone(device: MediaTrackConstraints = {}): Promise<void> {
    const audio = { ...RECORD_AUDIO_CONSTRAINTS, ...device }
    await inputs.use('microphone', await devices.getUserMedia({ audio }))
    // Only after success, so a failed attempt leaves the lost microphone to be tried again.
    lostMicrophone = undefined
    // It was shown as off while there was none.
    store.set({ micActive: inputs.isMicrophoneHeard() })
  }

  async function openCamera(deviceId?: string): Promise<void> {
    const video = { ...RECORD_CAMERA_CONSTRAINTS, ...exactly(deviceId) }
    await inputs.use('webcam', await devices.getUserMedia({ video }))
  }

  async function openCameraWithMicrophone(): Promise<void> {
    try {
      const wish = { video: RECORD_CAMERA_CONSTRAINTS, audio: RECORD_AUDIO_CONSTRAINTS }
      const both = await devices.getUserMedia(wish)
      // One request covers both devices, but each gets a stream of its own, so that either can be
      // dropped or switched without stopping the other.
      await inputs.use('microphone', new MediaStream(both.getAudioTracks()))
      await inputs.use('webcam', new MediaStream(both.getVideoTracks()))
      store.set({ cameraIssue: undefined, camVisible: true })
    } catch (error) {
      store.set({ cameraIssue: deviceIssueOf(error) })
      // Thrown on so that `hasStarted` stays false and the next attempt runs openForMode again.
      throw error
    }
  }

  async function openForMode(): Promise<void> {
    // On a repeated attempt, a screen that is already shared is not asked for again.
    if (mode !== 'camera' && !inputs.has('screen')) await openScreen()
    if (closed.aborted) return
    // In this mode a missing microphone is no obstacle: the streams still count as started, with
    // the microphone shown as off.
    if (mode === 'screen') await openMicrophone().catch(() => store.set({ micActive: false }))
    else await openCameraWithMicrophone()
    hasStarted = true
  }

  // Mutes in the mix only; the device stays open, so it can be heard again without a new request.
  function hearMicrophone(micActive: boolean): void {
    inputs.setMicrophoneHeard(micActive)
    store.set({ micActive })
  }

  return {
    soundTracks: inputs.soundTracks,
    startStreams: () => alone(async () => hasStarted || openForMode()),
    async toggleScreen(): Promise<void> {
      if (store.get().screenActive) return drop('screen')
      await alone(hasStarted ? openScreen : openForMode)
    },
    async toggleCam(): Promise<void> {
      // After a failed opening, a press on the camera button repeats the whole opening.
      if (store.get().cameraIssue) return alone(openForMode)
      const camVisible = !store.get().camVisible
      // Hiding keeps the webcam's stream open, so showing it again needs no request.
      if (!camVisible || inputs.has('webcam')) return store.set({ camVisible })
      await alone(async () => {
        await openCamera()
        store.set({ camVisible })
        // Comes last, so that a microphone that fails to open does not keep the camera from
        // showing.
        if (lostMicrophone) await openMicrophone(lostMicrophone)
      })
    },
    async toggleMic(): Promise<void> {
      const micActive = !store.get().micActive
      // Before the start this only notes the wish, which openMicrophone reads once the device is
      // open.
      if (!micActive || !hasStarted || inputs.has('microphone')) return hearMicrophone(micActive)
      // The mix may still be muted from an earlier press, so opening the device alone would not
      // make it heard.
      await alone(() => openMicrophone().then(() => hearMicrophone(true)))
    },
    // Does nothing without an open webcam; a new choice replaces the stream in use.
    switchCamera: (deviceId: string) =>
      alone(async () => inputs.has('webcam') && openCamera(deviceId)),
    switchMic: (deviceId: string) =>
      alone(async () => hasStarted && openMicrophone(exactly(deviceId))),
  }
}
