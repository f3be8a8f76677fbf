import type { Composition, ProjectEdit } from '@kavrix/editor-document'

import { stopTracks } from '../../../features/capture/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import { takeRowPlacement } from '../../timeline/takes/index.ts'
import { sampleLevels } from './level-sampler.ts'
import { cameraClipOf, type RecordedTake, voiceClipOf } from './take-clips.ts'
import { accessIssueOf, type TakeDevices } from './take-devices.ts'
import { takeLaneRow, takeStartTicks } from './take-lane.ts'
import { startTakeRecorder, type TakeRecorder } from './take-recorder.ts'
import { IDLE, type VoiceOverReporter, type VoiceOverStore } from './voice-over-state.ts'

const COUNTDOWN_SECONDS = 3

export type TakeEditor = Pick<
  NativeEditorSession,
  'getState' | 'getObservation' | 'subscribe' | 'play' | 'pause' | 'getMedia'
>

export type TakeDocument = {
  getEditor: () => TakeEditor | undefined
  getProject: () => Composition
  apply: (edit: ProjectEdit) => void
  /** Gives the media id once the file belongs to the document and is open. */
  record: (file: File) => Promise<string>
}

type TakeOptions = TakeDocument & {
  editor: TakeEditor
  store: VoiceOverStore
  devices: TakeDevices
  report: VoiceOverReporter
}

export type Take = ReturnType<typeof createTake>

/** One take, from opening the devices to its clip. */
export function createTake(options: TakeOptions) {
  const { editor, store, devices, report } = options
  const source = store.get().settings.source
  const held: (() => void)[] = []
  let isOver = false
  let recorder: TakeRecorder | undefined
  let lead: number | undefined
  const isIn = (phase: string) => !isOver && store.get().phase === phase

  function release(): void {
    for (const letGo of held.splice(0)) letGo()
    devices.afterTake()
  }

  function end(): void {
    if (isOver) return
    isOver = true
    release()
    store.set(IDLE)
  }

  function pause(): void {
    // A preview that was closed or overtaken meanwhile is not playing for us any more.
    if (editor.getState().isPlayRequested) editor.pause().catch(() => {})
  }

  function cancel(): void {
    const wasRecording = !isOver && recorder !== undefined
    end()
    if (wasRecording) pause()
  }

  async function openStream(): Promise<MediaStream | undefined> {
    const camera = source === 'camera' ? await devices.openCamera(report) : undefined
    if (isOver || (source === 'camera' && !camera)) return undefined
    try {
      const microphone = await devices.openMicrophone(store.get().settings.deviceId)
      if (isOver) return void stopTracks(microphone)
      held.push(() => stopTracks(microphone))
      store.set({ accessIssue: undefined })
      return new MediaStream([...(camera?.getVideoTracks() ?? []), ...microphone.getAudioTracks()])
    } catch (error) {
      if (isOver) return undefined
      const accessIssue = accessIssueOf('microphone', error)
      store.set({ accessIssue })
      return void report(accessIssue)
    }
  }

  async function countDown(): Promise<void> {
    const seconds = store.get().settings.countdownEnabled ? COUNTDOWN_SECONDS : 0
    for (let countdown = seconds; countdown >= 0; countdown--) {
      if (isOver) return
      store.set({ phase: 'countdown', countdown })
      if (countdown > 0) await new Promise((resolve) => setTimeout(resolve, 1000))
    }
  }

  function followPreview({ startedAt, setWaiting }: TakeRecorder): void {
    const { time, playing, ready, isPlayRequested } = editor.getObservation()
    if (lead === undefined && playing) {
      // The playhead has already moved when it is first heard of.
      const played = time - store.get().startTime
      lead = Math.max(0, (performance.now() - startedAt) / 1000 - played)
    }
    if (lead === undefined) return
    if (ready && !playing && !isPlayRequested) void stop()
    // A take that ran on while the video waits for its media would lag it from there on.
    else setWaiting(!playing)
  }

  async function recordAlong(stream: MediaStream): Promise<void> {
    const running = (recorder = startTakeRecorder(stream))
    held.push(running.stop)
    await running.started
    if (isOver) return
    const startTime = editor.getObservation().time
    store.set({ phase: 'recording', startTime, prompterScrolling: store.get().prompterOpen })
    await editor.play()
    if (!isIn('recording')) return
    // From its end the preview plays from the start again.
    const now = editor.getObservation().time
    if (now < startTime) store.set({ startTime: 0 })
    for (const track of stream.getTracks()) track.addEventListener('ended', () => void stop())
    void running.stopped.then(stop)
    held.push(
      sampleLevels(stream, (levels) => {
        if (!isIn('recording') || running.isWaiting()) return
        store.set({ liveWave: store.get().liveWave.concat(levels) })
      }),
      editor.subscribe(() => followPreview(running)),
    )
  }

  async function start(): Promise<void> {
    store.set({ phase: 'requesting', takeSource: source })
    try {
      const stream = await openStream()
      if (!stream) return end()
      if (editor.getState().isPlayRequested) await editor.pause()
      await countDown()
      if (!isOver) await recordAlong(stream)
    } catch (error) {
      if (isOver || isIn('processing')) return
      console.error('[voice-over] failed to start take', error)
      cancel()
      report('failed')
    }
  }

  async function place(take: RecordedTake): Promise<void> {
    const clip = await (source === 'voice' ? voiceClipOf : cameraClipOf)(take, {
      project: options.getProject(),
      settings: store.get().settings,
      record: options.record,
      mediaOf: (assetId) => options.getEditor()?.getMedia().get(assetId),
    })
    if (isOver) return
    if (!clip) return report('too_short')
    options.apply((project) => {
      // Shortcuts work on while a take is processed, so its row may be taken or gone.
      const row = takeLaneRow(project, source, clip.startTicks)
      return takeRowPlacement(project, row, clip)
    })
  }

  async function stop(): Promise<void> {
    if (!isIn('recording') || !recorder) return
    const { startTime } = store.get()
    const seconds = Math.max(0, editor.getObservation().time - startTime)
    const startTicks = takeStartTicks(options.getProject(), startTime)
    const row = takeLaneRow(options.getProject(), source, startTicks)
    store.set({ phase: 'processing', pinnedLaneLayerId: row, prompterScrolling: false })
    pause()
    recorder.stop()
    try {
      const recording = await recorder.stopped
      if (isOver) return
      release()
      await place({ recording, startTicks, seconds, lead: lead ?? 0 })
    } catch (error) {
      if (isOver) return
      console.error('[voice-over] failed to place take', error)
      report('failed')
    } finally {
      end()
    }
  }

  return { start, stop, cancel }
}
