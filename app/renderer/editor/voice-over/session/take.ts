/*
 * Runs a single take from idle through requesting, countdown, recording and processing, and back
 * to idle. Starting opens the devices, counts down and records beside the preview; stopping, asked
 * for by the session or by the end of the recording, finishes the file and places its clip. A
 * cancel can arrive during an await, so the flag isOver is checked again before the work goes on.
 */
import type { Composition, ProjectEdit } from '@kavrix/editor-document'

import type { NativeEditorSession } from '../../session/index.ts'
import { takeRowPlacement } from '../../timeline/takes/index.ts'
import { type PreviewRecording, startPreviewRecording } from './preview-recording.ts'
import { cameraClipOf, type RecordedTake, voiceClipOf } from './take-clips.ts'
import type { TakeDevices } from './take-devices.ts'
import { createTakeInput } from './take-input.ts'
import { takeLaneRow, takeStartTicks } from './take-lane.ts'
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
  const input = createTakeInput({ store, devices, report })
  let isOver = false
  let recording: PreviewRecording | undefined
  const isIn = (phase: string) => !isOver && store.get().phase === phase

  // Runs twice when a take is stopped normally: before the clip is made, so that the devices are
  // not held meanwhile, and again from end. Each call in here has to bear being repeated.
  function release(): void {
    input.close()
    recording?.release()
    devices.afterTake()
  }

  function end(): void {
    if (isOver) return
    // Set before the store changes, because listeners run inside store.set and may call back into
    // the take.
    isOver = true
    release()
    store.set(IDLE)
  }

  function pause(): void {
    // A preview that was closed or overtaken meanwhile is not playing for us any more.
    if (editor.getState().isPlayRequested) editor.pause().catch(() => {})
  }

  function cancel(): void {
    // Read before end, which sets isOver and would turn this false.
    const wasRecording = !isOver && recording !== undefined
    end()
    if (wasRecording) pause()
  }

  async function countDown(): Promise<void> {
    const seconds = store.get().settings.countdownEnabled ? COUNTDOWN_SECONDS : 0
    // When enabled it shows 3, 2 and 1 for a second each, then 0. When disabled it passes once
    // with 0 and does not wait.
    for (let countdown = seconds; countdown >= 0; countdown--) {
      if (isOver) return
      store.set({ phase: 'countdown', countdown })
      if (countdown > 0) await new Promise((resolve) => setTimeout(resolve, 1000))
    }
  }

  async function recordAlong(stream: MediaStream): Promise<void> {
    recording = startPreviewRecording(stream, { editor, store, onEnd: () => void stop() })
    await recording.playAlong()
  }

  async function start(): Promise<void> {
    store.set({ phase: 'requesting', takeSource: source })
    try {
      const stream = await input.open(source)
      if (!stream) return end()
      // The pause is awaited so that the preview does not run on through the countdown.
      if (editor.getState().isPlayRequested) await editor.pause()
      await countDown()
      if (!isOver) await recordAlong(stream)
    } catch (error) {
      // Once the take is being processed, stop reports the failures.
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
    if (!isIn('recording') || !recording) return
    // Start, length and row are read before the preview is paused and the store is reset. A
    // playhead at 2.51 s after a start at 2 s gives 0.51 s.
    const { startTime } = store.get()
    const seconds = Math.max(0, editor.getObservation().time - startTime)
    const startTicks = takeStartTicks(options.getProject(), startTime)
    const row = takeLaneRow(options.getProject(), source, startTicks)
    // From here another stop returns at once, since the phase is no longer recording.
    store.set({ phase: 'processing', pinnedLaneLayerId: row, prompterScrolling: false })
    pause()
    try {
      const recorded = await recording.finish()
      if (isOver) return
      release()
      await place({ ...recorded, startTicks, seconds })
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
