/*
 * Runs the cycle of countdown, segment and pause. startRecording hands on the segment held from
 * the last pause, counts down, waits until the picture is clear and begins the next one. However a
 * segment ends, its result lands in `held`, from where resuming or stopping hands it on and
 * discarding drops it. The store mirrors this for display, and its `isChanging` bars a new start
 * during a transition.
 */
import type { RunningSegment } from '../../../features/capture/index.ts'
import type { PendingSegment, RecorderStore } from './recorder-state.ts'

const CLOCK_STEP_MS = 250

const NOTHING_PENDING = { pendingSegment: undefined, pendingSegmentDuration: 0 }

export type SegmentEvents = {
  /** Each segment but the last, when the recording goes on. */
  onSegmentComplete: (segment: PendingSegment) => void
  onComplete: (segment: PendingSegment) => void
  onStartFailure: (error: unknown) => void
}

type SegmentOptions = {
  store: RecorderStore
  /** Completes when the countdown can no longer get into the picture. */
  untilClear: () => Promise<void>
  begin: () => RunningSegment
  events: () => SegmentEvents
  countdownStepMs: number
  closed: AbortSignal
}

/** A pause ends a segment and holds it; it is handed on when the person resumes or is done. */
export function createSegmentControls({
  store,
  untilClear,
  begin,
  events,
  countdownStepMs,
  closed,
}: SegmentOptions) {
  let running: { stop: () => void; held: Promise<void> } | undefined
  // The segment itself; the store's `pendingSegment` only says whether it can still be edited, and
  // may be cleared while this is kept.
  let held: PendingSegment | undefined
  // Recording time at which the current or held segment began, in seconds.
  let baseTime = 0
  let isDone = false
  const isOver = () => isDone || closed.aborted
  closed.addEventListener('abort', () => running?.stop())

  function takeHeld(): PendingSegment | undefined {
    const segment = held
    held = undefined
    store.set(NOTHING_PENDING)
    return segment
  }

  function run(segment: RunningSegment): void {
    const startedAt = performance.now()
    const seconds = () => (performance.now() - startedAt) / 1000
    const clock = setInterval(
      () => segment.hasData() && store.set({ recordingTime: baseTime + Math.floor(seconds()) }),
      CLOCK_STEP_MS,
    )
    running = {
      stop() {
        clearInterval(clock)
        store.set({ isChanging: true })
        segment.stop()
      },
      held: segment.ended.then((pendingSegment) => {
        // Repeated here because a segment can end without stop() having been called.
        clearInterval(clock)
        running = undefined
        held = pendingSegment
        const pendingSegmentDuration = store.get().recordingTime - baseTime
        store.set({ phase: 'paused', isChanging: false, pendingSegment, pendingSegmentDuration })
        if (!held && !closed.aborted) {
          events().onStartFailure(new Error('The recorder wrote nothing'))
        }
      }),
    }
    store.set({ phase: 'recording', selectedOverlayPx: undefined })
  }

  async function startRecording(): Promise<void> {
    // Ignores a second press during the countdown, while a segment runs and while one is closing.
    if (running || store.get().isChanging || isOver()) return
    const earlier = takeHeld()
    if (earlier) events().onSegmentComplete(earlier)
    // Read before the countdown, when the time already reflects a deletion or a trim of the
    // earlier segment.
    baseTime = store.get().recordingTime
    for (const countdown of [3, 2, 1]) {
      store.set({ countdown, isChanging: true })
      await new Promise((resolve) => setTimeout(resolve, countdownStepMs))
      if (isOver()) return
    }
    store.set({ countdown: undefined })
    // Must follow the clearing of the countdown, which a shared screen might otherwise still show
    // in the first frames.
    await untilClear()
    if (isOver()) return
    try {
      // The sources may have gone during the countdown; then nothing begins and the phase stays as
      // it was.
      if (store.get().streamsReady) run(begin())
    } catch (error) {
      events().onStartFailure(error)
    }
    store.set({ isChanging: false })
  }

  return {
    startRecording,
    resumeRecording: startRecording,
    pauseRecording: () => running?.stop(),
    /** Waits for a segment that is still closing. */
    async stopRecording(onNothingLeft: () => void): Promise<void> {
      if (isDone) return
      // Set before waiting, so that a countdown in progress gives up instead of starting another
      // segment.
      isDone = true
      running?.stop()
      // Completes after `held` has been filled, so takeHeld() below finds the last segment.
      await running?.held
      if (closed.aborted) return
      const last = takeHeld()
      if (last) events().onComplete(last)
      else onNothingLeft()
    },
    discardRecording(): void {
      if (takeHeld()) store.set({ recordingTime: baseTime })
    },
    /** The segment stays held, but can no longer be deleted or rewound. */
    storeRewindTrim(seconds: number): void {
      // The time follows the trim: a base of 12 and 3.4 seconds kept give 15.
      store.set({ ...NOTHING_PENDING, recordingTime: baseTime + Math.round(seconds) })
    },
  }
}
