/*
 * Drives an audio runtime for tests through one current demand that is kept between calls.
 * Changing or seeking replaces parts of that demand and updates the runtime at once. The stepped
 * variant puts the same playback on an output whose clock moves only while rendering, and waits
 * for enough prepared sound before each step.
 */
import type { Tick } from '@kavrix/editor-document'
import { onTestFinished, vi } from 'vitest'

import type { AudioTransport } from '../output/audio-transport.ts'
import type { AudioPlan } from '../plan/audio-plan.ts'
import type { AudioDemand } from '../runtime/audio-runtime.ts'
import { createAudioRuntime, disposeAudioRuntime } from '../runtime/create-audio-runtime.ts'
import { audioCoversPosition, updateAudioRuntime } from '../runtime/update-audio-runtime.ts'
import { RAMP_RATE } from './ramp-sound.ts'
import { createSteppedOutput } from './stepped-output.ts'

export const PATIENCE_MS = 60_000

/** Less than a playback must have scheduled to count as continuous. */
export const STEP_FRAMES = 0.2 * RAMP_RATE

export const openPlayback = (plan: AudioPlan, output: AudioTransport) => {
  const runtime = createAudioRuntime({ id: 'heard', output })
  onTestFinished(() => disposeAudioRuntime(runtime))
  let demand: AudioDemand = { plan, mode: 'held', position: { ticks: 0, generation: 1 } }
  const update = () => updateAudioRuntime(runtime, demand)
  return {
    runtime,
    update,
    change(changes: Partial<Pick<AudioDemand, 'plan' | 'mode'>>): void {
      demand = { ...demand, ...changes }
      update()
    },
    seek(ticks: Tick): void {
      // New ticks need a new generation, or the runtime throws.
      demand = { ...demand, position: { ticks, generation: demand.position.generation + 1 } }
      update()
    },
    // Each poll is itself an update, so waiting here also drives the runtime forward.
    whenReady: () => vi.waitUntil(() => update().ready, { timeout: PATIENCE_MS, interval: 5 }),
  }
}

/**
 * Longer than a step: 12000 frames must be covered before at most 9600 are asked for.
 */
const CONTINUITY_SECONDS = 0.25

/**
 * Sound passes only in steps, and before each the page gets all the time that it needs. Nobody but
 * the runtime itself asks for updates meanwhile, as in a hidden page.
 */
export const openSteppedPlayback = async (plan: AudioPlan, seconds: number) => {
  const audio = await createSteppedOutput(seconds, RAMP_RATE)
  const playback = openPlayback(plan, audio.output)
  const { runtime } = playback
  // Reads the runtime without updating it, so progress has to come from updates that the runtime
  // requests. A paused or ended runtime has nothing to prepare, and a held one needs coverage
  // alone.
  const isPrepared = (): boolean => {
    const { state, demand, contextTask, output } = runtime
    if (contextTask) return false
    if (state === 'paused' || state === 'ended') return true
    const isAsDemanded =
      demand?.mode === 'playing' ? state === 'playing' && output.state === 'running' : true
    return isAsDemanded && audioCoversPosition(runtime, CONTINUITY_SECONDS)
  }
  const whenPrepared = () =>
    vi.waitUntil(isPrepared, { timeout: PATIENCE_MS, interval: 1 }).catch((error: unknown) => {
      // A bare timeout would not tell what was missing, so the state at that moment goes into the
      // message.
      const { state, demand, output, voices } = runtime
      const waiting = `${demand?.mode} wanted, ${state}, output ${output.state}, ${voices.size} voices`
      throw new Error(`The sound was not prepared: ${waiting}`, { cause: error })
    })
  return {
    ...playback,
    audio,
    whenPrepared,
    async playOn(frames: number): Promise<void> {
      // 20000 frames become steps of 9600, 9600 and 800. The output renders whole blocks of 128,
      // so the last step really covers 896.
      for (let left = frames; left > 0; left -= STEP_FRAMES) {
        await whenPrepared()
        await audio.render(Math.min(left, STEP_FRAMES))
      }
    },
  }
}
