import type { Tick } from '@kavrix/editor-document'

import { rebaseAudioVoice } from '../voices/voice-coverage.ts'
import {
  frameNow,
  outputTimeAt,
  RAMP_SECONDS,
  rampFramesOf,
  ticksOfFrame,
} from './audio-runtime.ts'
import type { AudioRuntime } from './audio-runtime.ts'
import { fadeOut } from './context-state.ts'

/** Lets the sound fade to a frame just ahead, and gives the position at which it ends. */
export const pauseAudioAtFrame = (runtime: AudioRuntime): Tick => {
  const { output, anchor } = runtime
  const endFrame = frameNow(runtime) + rampFramesOf(runtime)
  const endTicks = Math.min(ticksOfFrame(runtime, endFrame), runtime.plan.durationTicks)
  const endTime = endFrame / output.sampleRate
  output.master.cancelAndHold(endTime - RAMP_SECONDS)
  output.master.ramp(0, endTime)
  runtime.tail = { anchor, endFrame, endTicks }
  for (const voice of runtime.voices.values()) {
    if (voice.firstScheduledFrame === undefined) continue
    rebaseAudioVoice(runtime, voice, {
      fromFrame: endFrame,
      delta: 0,
      ticks: endTicks,
      full: false,
    })
  }
  output.post({ type: 'stop', frame: endFrame })
  return endTicks
}

export const stopAudioNow = (runtime: AudioRuntime): void => {
  if (!runtime.tail) fadeOut(runtime)
  if (runtime.worklet.ready) runtime.output.post({ type: 'stop', frame: frameNow(runtime) })
}

/** Forgets the fading end of a pause once it has been heard. */
export const dropHeardTail = (runtime: AudioRuntime): void => {
  const { tail, output } = runtime
  if (!tail) return
  const heard = outputTimeAt(runtime, output.now())
  const isHeard = heard === undefined || heard * output.sampleRate >= tail.endFrame
  if (isHeard) runtime.tail = undefined
}

/** The first frame at which new sound may start: after the fading end of a pause. */
export const earliestStartFrame = (runtime: AudioRuntime): number =>
  Math.max(frameNow(runtime), runtime.tail?.endFrame ?? 0)
