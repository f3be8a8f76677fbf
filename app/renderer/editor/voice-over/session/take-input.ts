import { stopTracks } from '../../../features/capture/index.ts'
import type { TakeSource } from './stored-settings.ts'
import { accessIssueOf, type TakeDevices } from './take-devices.ts'
import type { VoiceOverReporter, VoiceOverStore } from './voice-over-state.ts'

type TakeInputOptions = { store: VoiceOverStore; devices: TakeDevices; report: VoiceOverReporter }

/** What one take records. The microphone is open for the take alone, the camera may stay. */
export function createTakeInput({ store, devices, report }: TakeInputOptions) {
  let microphone: MediaStream | undefined
  let isClosed = false

  return {
    /** Gives nothing when a device fails, which is reported, or when it is closed meanwhile. */
    async open(source: TakeSource): Promise<MediaStream | undefined> {
      const camera = source === 'camera' ? await devices.openCamera(report) : undefined
      if (isClosed || (source === 'camera' && !camera)) return undefined
      try {
        const opened = await devices.openMicrophone(store.get().settings.deviceId)
        if (isClosed) return void stopTracks(opened)
        microphone = opened
        store.set({ accessIssue: undefined })
        return new MediaStream([...(camera?.getVideoTracks() ?? []), ...opened.getAudioTracks()])
      } catch (error) {
        if (isClosed) return undefined
        const accessIssue = accessIssueOf('microphone', error)
        store.set({ accessIssue })
        return void report(accessIssue)
      }
    },

    close(): void {
      isClosed = true
      stopTracks(microphone)
    },
  }
}
