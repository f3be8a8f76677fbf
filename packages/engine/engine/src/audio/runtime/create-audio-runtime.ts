/*
 * Builds the runtime of one playback around an output, and takes it down again. Range reads,
 * visibility changes and the worklet's replies other than traces lead to one shared request, which
 * runs an update in a microtask if the runtime still lives and has a demand. Disposal makes a last
 * update with an empty, paused plan before it releases the voices, the registrations, the reads
 * and the output, in that order.
 */
import { createRangeRuntime, disposeRangeRuntime } from '../../bytes/index.ts'
import { getDeviceBudgets, trackCacheUsage } from '../../device/index.ts'
import { ingestExternalTrace } from '../../trace/index.ts'
import { getAudioDecoderWorker } from '../decoding/worker-audio-decoder.ts'
import type { AudioTransport } from '../output/audio-transport.ts'
import { emptyAudioPlan } from '../plan/audio-plan.ts'
import { anchorTraceClock, removeAudioVoice, voiceMemoryBytes } from '../voices/voice-life-cycle.ts'
import type { TransportReply } from '../worklet/messages.ts'
import { declareWorkletTrace, WORKLET_LANE } from '../worklet/trace-lane.ts'
import { audioRuntimePosition } from './audio-runtime.ts'
import type { AudioRuntime } from './audio-runtime.ts'
import { updateAudioRuntime } from './update-audio-runtime.ts'

declareWorkletTrace()

const receive = (runtime: AudioRuntime, reply: TransportReply): void => {
  if (reply.type === 'trace-batch') {
    anchorTraceClock(runtime)
    ingestExternalTrace(WORKLET_LANE, new Float64Array(reply.buffer), runtime.output.sampleRate)
    return
  }
  if (reply.type === 'woken') runtime.wakeFrame = Infinity
  if (reply.type === 'starved' && runtime.state === 'playing') {
    // A reply can arrive after its play sequence has been replaced, and then says nothing about
    // the current one. Of several that are current the first counts: frames 900 and then 1200
    // leave 900.
    const isCurrent = reply.sequence === runtime.playSequence
    if (isCurrent) runtime.starved ??= { frame: reply.frame, voiceIndex: reply.voiceIndex }
  }
  runtime.requestUpdate()
}

const createUpdateRequest = (runtimeOf: () => AudioRuntime): (() => void) => {
  let isRequested = false
  return () => {
    if (isRequested) return
    isRequested = true
    queueMicrotask(() => {
      // Cleared before the update, so that a request made during it queues another one instead of
      // being lost.
      isRequested = false
      const runtime = runtimeOf()
      if (!runtime.disposed && runtime.demand) updateAudioRuntime(runtime, runtime.demand)
    })
  }
}

export const createAudioRuntime = ({
  id,
  output,
}: {
  id: string
  output: AudioTransport
}): AudioRuntime => {
  // Its code loads while the output wakes up.
  getAudioDecoderWorker()
  // The runtime is read inside the microtask, when the constant below is set, even if a request
  // comes during construction.
  const requestUpdate = createUpdateRequest(() => runtime)
  const runtime: AudioRuntime = {
    id,
    output,
    state: 'paused',
    generation: 0,
    anchor: { ticks: 0, frame: 0 },
    initialized: false,
    pausedAtMediaTicks: 0,
    voices: new Map(),
    playSequence: 0,
    wakeFrame: Infinity,
    reads: createRangeRuntime({ onChange: requestUpdate }),
    decodedChunks: 0,
    isOverBudget: false,
    worklet: { ready: false, pending: false, attempts: 0, retryAt: 0 },
    desiredContextState: 'running',
    contextRetryAt: 0,
    plan: emptyAudioPlan(),
    requestUpdate,
    disposed: false,
    cleanups: [],
  }
  const usage = () => ({
    bytes: [...runtime.voices.values()].reduce((sum, voice) => sum + voiceMemoryBytes(voice), 0),
    budget: getDeviceBudgets().cpu.audioPcm,
    entries: runtime.voices.size,
  })
  runtime.cleanups.push(
    trackCacheUsage('audioPcm', 'cpu', usage),
    output.watchHidden(requestUpdate),
    output.watchTransport((reply) => receive(runtime, reply)),
  )
  return runtime
}

export const disposeAudioRuntime = (runtime: AudioRuntime): void => {
  if (runtime.disposed) return
  // One above the last demand, so that the update takes it for a seek: 4 becomes 5, and without a
  // demand it is 1.
  const generation = (runtime.demand?.position.generation ?? 0) + 1
  const position = { ticks: audioRuntimePosition(runtime), generation }
  const plan = emptyAudioPlan(runtime.plan.durationTicks)
  updateAudioRuntime(runtime, { plan, mode: 'paused', position })
  for (const voice of runtime.voices.values()) removeAudioVoice(runtime, voice)
  // Set after the last update but before the cleanups, so that an update still queued does
  // nothing.
  runtime.disposed = true
  for (const cleanUp of runtime.cleanups) cleanUp()
  disposeRangeRuntime(runtime.reads)
  void runtime.output.close()
}

export const resumeAudioOutput = ({ output }: AudioRuntime): Promise<void> => output.resume()
