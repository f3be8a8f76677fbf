/*
 * Opens and closes the microphone and camera for the session. The camera stream is shared through
 * the store and owned here, while each microphone stream belongs to the caller that opened it.
 * Since opening is asynchronous, the camera may be closed or the source switched meanwhile, so
 * openCamera checks on arrival whether its stream is still wanted. A close during a camera take is
 * put off until afterTake.
 */
import { deviceIssueOf, stopTracks } from '../../../features/capture/index.ts'
import type { VoiceOverAccessIssue, VoiceOverReporter, VoiceOverStore } from './voice-over-state.ts'

export type GetUserMedia = MediaDevices['getUserMedia']

type DeviceKind = 'camera' | 'microphone'

/**
 * For each device: the settings field with its id, the constraint name getUserMedia expects, and
 * the preferred qualities. The camera size is only ideal, so a camera without that mode still
 * opens.
 */
const DEVICES = {
  microphone: {
    setting: 'deviceId',
    track: 'audio',
    wish: {
      echoCancellation: true,
      noiseSuppression: true,
      autoGainControl: true,
      channelCount: 1,
    },
  },
  camera: {
    setting: 'cameraId',
    track: 'video',
    wish: { width: { ideal: 1280 }, height: { ideal: 720 } },
  },
} as const

export function accessIssueOf(kind: DeviceKind, error: unknown): VoiceOverAccessIssue {
  return `${kind === 'camera' ? 'camera' : 'mic'}_${deviceIssueOf(error)}`
}

/**
 * Tells a device that is absent from one that is refused or busy. Only the former makes open fall
 * back to the default.
 */
const isDeviceGone = (error: unknown) =>
  error instanceof Error && ['OverconstrainedError', 'NotFoundError'].includes(error.name)

export type TakeDevices = ReturnType<typeof createTakeDevices>

export function createTakeDevices(store: VoiceOverStore, getUserMedia: GetUserMedia) {
  // Goes up with each close. An opening attempt compares it before and after waiting to learn
  // whether a close came in between.
  let timesClosed = 0
  let closesAfterTake = false

  async function open(kind: DeviceKind, id: string | null): Promise<MediaStream> {
    const { setting, track, wish } = DEVICES[kind]
    if (id === null) return getUserMedia({ [track]: wish })
    try {
      return await getUserMedia({ [track]: { ...wish, deviceId: { exact: id } } })
    } catch (error) {
      if (!isDeviceGone(error)) throw error
      // The missing device is forgotten before the default is tried. The second call has a null id
      // and returns above the try block, so it cannot repeat.
      store.updateSettings({ [setting]: null })
      return open(kind, null)
    }
  }

  function stopCamera(): void {
    timesClosed++
    closesAfterTake = false
    stopTracks(store.get().cameraStream)
    store.set({ cameraStream: undefined })
  }

  function keepCamera(cameraStream: MediaStream): void {
    // Browsers fire ended when a device is lost, not when a track is stopped by code, so
    // stopCamera does not raise this issue.
    cameraStream.getVideoTracks()[0]?.addEventListener('ended', () => {
      store.set({ cameraStream: undefined, accessIssue: 'camera_unavailable' })
    })
    store.set({ cameraStream, accessIssue: undefined })
  }

  return {
    openMicrophone: (deviceId: string | null) => open('microphone', deviceId),
    /** Gives the open camera; a failure is reported, not thrown. */
    async openCamera(report: VoiceOverReporter): Promise<MediaStream | undefined> {
      // Opening again during a take cancels a close that was still waiting for its end.
      closesAfterTake = false
      if (store.get().cameraStream) return store.get().cameraStream
      const closedBefore = timesClosed
      try {
        const stream = await open('camera', store.get().settings.cameraId)
        const { settings, cameraStream } = store.get()
        const isWanted = timesClosed === closedBefore && settings.source === 'camera'
        // Two attempts may overlap. The first to arrive is kept and the later stream is stopped,
        // but both calls return the kept one below.
        if (isWanted && !cameraStream) keepCamera(stream)
        else stopTracks(stream)
      } catch (error) {
        // A failure that arrives after a close concerns nobody any more, so it is neither stored
        // nor reported.
        if (timesClosed !== closedBefore) return undefined
        const accessIssue = accessIssueOf('camera', error)
        store.set({ accessIssue })
        report(accessIssue)
      }
      return store.get().cameraStream
    },
    closeCamera(): void {
      const { phase, takeSource } = store.get()
      // The running take still records from this stream, so closing now would cut it short.
      if (phase !== 'idle' && takeSource === 'camera') closesAfterTake = true
      else stopCamera()
    },
    afterTake(): void {
      if (closesAfterTake) stopCamera()
    },
    async requestAccess(kind: DeviceKind): Promise<void> {
      try {
        // Opened only to have the browser ask for permission, then stopped. The higher revision
        // makes the meter and the panel open their devices again; on failure it stays as it was.
        stopTracks(await getUserMedia({ [DEVICES[kind].track]: true }))
        store.set({ accessIssue: undefined, devicesRevision: store.get().devicesRevision + 1 })
      } catch (error) {
        store.set({ accessIssue: accessIssueOf(kind, error) })
      }
    },
  }
}
