import type { NativeEditorSession } from '../../session/index.ts'
import { sampleLevels } from './level-sampler.ts'
import { startTakeRecorder } from './take-recorder.ts'
import type { VoiceOverStore } from './voice-over-state.ts'

type PreviewRecordingOptions = {
  editor: Pick<NativeEditorSession, 'getObservation' | 'subscribe' | 'play'>
  store: VoiceOverStore
  /** The preview has stopped or the devices are gone. */
  onEnd: () => void
}

export type PreviewRecording = ReturnType<typeof startPreviewRecording>

/** Records while the preview plays, and waits whenever it does. */
export function startPreviewRecording(
  stream: MediaStream,
  { editor, store, onEnd }: PreviewRecordingOptions,
) {
  const recorder = startTakeRecorder(stream)
  const held = [recorder.stop]
  let isReleased = false
  let lead: number | undefined
  const isRecording = () => !isReleased && store.get().phase === 'recording'

  function followPreview(): void {
    const { time, playing, ready, isPlayRequested } = editor.getObservation()
    if (lead === undefined && playing) {
      // The playhead has already moved when it is first heard of.
      const played = time - store.get().startTime
      lead = Math.max(0, (performance.now() - recorder.startedAt) / 1000 - played)
    }
    if (lead === undefined) return
    if (ready && !playing && !isPlayRequested) onEnd()
    // A take that ran on while the video waits for its media would lag it from there on.
    else recorder.setWaiting(!playing)
  }

  function showLevels(levels: number[]): void {
    if (!isRecording() || recorder.isWaiting()) return
    store.set({ liveWave: store.get().liveWave.concat(levels) })
  }

  return {
    async playAlong(): Promise<void> {
      await recorder.started
      if (isReleased) return
      const startTime = editor.getObservation().time
      store.set({ phase: 'recording', startTime, prompterScrolling: store.get().prompterOpen })
      await editor.play()
      if (!isRecording()) return
      // From its end the preview plays from the start again.
      const now = editor.getObservation().time
      if (now < startTime) store.set({ startTime: 0 })
      for (const track of stream.getTracks()) track.addEventListener('ended', onEnd)
      void recorder.stopped.then(onEnd)
      held.push(sampleLevels(stream, showLevels), editor.subscribe(followPreview))
    },

    /** `lead` is how many seconds were recorded before the video began to play. */
    async finish(): Promise<{ recording: Blob; lead: number }> {
      recorder.stop()
      const recording = await recorder.stopped
      return { recording, lead: lead ?? 0 }
    },

    release(): void {
      isReleased = true
      for (const letGo of held.splice(0)) letGo()
    },
  }
}
