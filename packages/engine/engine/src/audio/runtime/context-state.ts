/*
 * Moves the audio context towards a wanted state, one change at a time. The wish is recorded at
 * once, while the change runs as a task kept on the runtime; its end asks for an update, so that a
 * wish changed meanwhile is acted on. Suspending fades the master out first, and a failed change
 * puts off the next try.
 */
import { RAMP_SECONDS } from './audio-runtime.ts'
import type { AudioRuntime } from './audio-runtime.ts'

/** Lets the audio context run while something sounds or soon will, and sleep otherwise. */

const RETRY_MS = 1000

const wait = (seconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, Math.max(0, seconds * 1000)))

const suspendAfterFade = async (runtime: AudioRuntime, isWanted: () => boolean): Promise<void> => {
  const { output, starved } = runtime
  // A starved frame still ahead delays the fade: frame 48000 at 48 kHz with the clock at 0.9 gives
  // 1.0, so the wait below is 0.11 seconds.
  const silentFrom = Math.max(output.currentTime, (starved?.frame ?? 0) / output.sampleRate)
  fadeOut(runtime, silentFrom)
  if (output.state === 'running') await wait(silentFrom - output.currentTime + RAMP_SECONDS)
  // Asked again after the wait, during which a seek, a disposal or another wish may have come.
  if (isWanted()) await output.suspend()
}

export const fadeOut = ({ output }: AudioRuntime, time = output.currentTime): void => {
  output.master.cancelAndHold(time)
  output.master.ramp(0, time + RAMP_SECONDS)
}

export const steerContext = (runtime: AudioRuntime, desired: 'running' | 'suspended'): void => {
  const { output, generation } = runtime
  runtime.desiredContextState = desired
  const isDue = output.now() >= runtime.contextRetryAt
  if (!runtime.worklet.ready || runtime.contextTask || output.state === desired || !isDue) return
  const isWanted = (): boolean =>
    !runtime.disposed &&
    runtime.generation === generation &&
    runtime.desiredContextState === desired
  const change = desired === 'suspended' ? suspendAfterFade(runtime, isWanted) : output.resume()
  runtime.contextTask = change
    .then(
      () => {
        runtime.contextError = undefined
      },
      (error: unknown) => {
        // The failure of a change that is no longer wanted leaves no error and no delay.
        if (!isWanted()) return
        runtime.contextError = error instanceof Error ? error : new Error(String(error))
        runtime.contextRetryAt = output.now() + RETRY_MS
        setTimeout(runtime.requestUpdate, RETRY_MS)
      },
    )
    .finally(() => {
      runtime.contextTask = undefined
      runtime.requestUpdate()
    })
}
