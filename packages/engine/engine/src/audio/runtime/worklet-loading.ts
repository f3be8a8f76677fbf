/*
 * Loads the audio thread's players once and retries failures after growing delays. The caller is
 * never made to wait: it gets false until loading has succeeded, and an update is requested when
 * an attempt settles and again when a retry is due.
 */
import type { AudioRuntime } from './audio-runtime.ts'

const FIRST_RETRY_MS = 250
const LONGEST_RETRY_MS = 5000
const MOST_DOUBLINGS = 5

/** Loads the audio thread's code when it is missing; true once it is there. */
export const ensureAudioWorklet = (runtime: AudioRuntime): boolean => {
  const { worklet, output } = runtime
  if (worklet.ready) return true
  if (worklet.pending || runtime.disposed || output.now() < worklet.retryAt) return false
  worklet.attempts += 1
  if (!output.playersAvailable) {
    // Infinity blocks all further attempts, since the clock never reaches it.
    worklet.retryAt = Infinity
    worklet.error = new Error(
      'AudioWorklet is required for audio playback but is not available in this environment',
    )
    return false
  }
  worklet.pending = true
  output
    .preparePlayers()
    .then(
      () => {
        worklet.ready = true
        worklet.attempts = 0
        worklet.error = undefined
      },
      (error: unknown) => {
        // The first error stays through later failed attempts until a load succeeds.
        worklet.error ??= error instanceof Error ? error : new Error(String(error))
        const doublings = Math.min(worklet.attempts - 1, MOST_DOUBLINGS)
        // Attempts 1, 2 and 5 wait 250, 500 and 4000 ms; the sixth would wait 8000 ms and is cut
        // to 5000.
        const delay = Math.min(LONGEST_RETRY_MS, FIRST_RETRY_MS * 2 ** doublings)
        worklet.retryAt = output.now() + delay
        setTimeout(runtime.requestUpdate, delay)
      },
    )
    .finally(() => {
      worklet.pending = false
      runtime.requestUpdate()
    })
  return false
}
