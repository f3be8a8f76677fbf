/*
 * Ties the store, the devices and the current take into the one object that the panel and the
 * stage talk to. Callers read state and subscribe through it, and a single toggle starts, stops or
 * cancels depending on the phase. The store and the devices live as long as the session, while
 * each recording gets a take of its own.
 */
import { readScript, writeScript } from './stored-settings.ts'
import { createTakeDevices, type GetUserMedia } from './take-devices.ts'
import { createTake, type Take, type TakeDocument } from './take.ts'
import {
  createVoiceOverStore,
  type VoiceOverAccessIssue,
  type VoiceOverReporter,
} from './voice-over-state.ts'

type VoiceOverOptions = TakeDocument & { projectKey: string; getUserMedia?: GetUserMedia }

export type VoiceOverSession = ReturnType<typeof createVoiceOverSession>

/** Records takes while the preview plays, and turns them into clips. It draws nothing. */
export function createVoiceOverSession({
  projectKey,
  getUserMedia = (constraints) => navigator.mediaDevices.getUserMedia(constraints),
  ...document
}: VoiceOverOptions) {
  const store = createVoiceOverStore()
  const devices = createTakeDevices(store, getUserMedia)
  let take: Take | undefined

  return {
    getState: store.get,
    subscribe: store.subscribe,
    updateSettings: store.updateSettings,
    openMicrophone: devices.openMicrophone,
    openCamera: (report: VoiceOverReporter) => void devices.openCamera(report),
    closeCamera: devices.closeCamera,
    requestAccess: devices.requestAccess,
    reportAccess: (accessIssue?: VoiceOverAccessIssue) => store.set({ accessIssue }),
    setArmed: (armed: boolean) => store.set({ armed }),
    async toggleRecording(report: VoiceOverReporter): Promise<void> {
      const { phase } = store.get()
      if (phase === 'recording') return take?.stop()
      if (phase === 'requesting' || phase === 'countdown') return take?.cancel()
      const editor = document.getEditor()
      // A press while the last take is processed does nothing, and neither does one without an
      // editor.
      if (phase !== 'idle' || !editor) return
      take = createTake({ ...document, editor, store, devices, report })
      // start sets the phase to requesting before its first await, so a second press finds this
      // take and cancels it.
      await take.start()
    },
    setPrompterOpen(prompterOpen: boolean): void {
      const { script, prompterScrolling } = store.get()
      // The script is read from storage when the prompter opens with none in the state. Closing
      // also stops the scrolling.
      store.set({
        prompterOpen,
        prompterScrolling: prompterOpen && prompterScrolling,
        script: prompterOpen && script === '' ? readScript(projectKey) : script,
      })
    },
    setPrompterScrolling: (prompterScrolling: boolean) => store.set({ prompterScrolling }),
    setScript(script: string): void {
      store.set({ script })
      writeScript(projectKey, script)
    },
    dispose(): void {
      // The take goes first, as a camera in use by a take outlasts closeCamera. For a take already
      // over, cancel does nothing.
      take?.cancel()
      devices.closeCamera()
    },
  }
}
