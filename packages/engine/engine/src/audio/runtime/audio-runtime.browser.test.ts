/*
 * Exercises the runtime against real browser audio. Some tests step the playback by a given number
 * of frames and can check exact positions; others open a live runtime and poll until a state is
 * reached. Both build a plan around one generated tone and drive the runtime by repeated demands,
 * where a seek needs a higher generation.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { afterEach, expect, test, vi } from 'vitest'

import { openAudioAsset } from '../../containers/index.ts'
import type { AudioSampleSource } from '../../containers/index.ts'
import { media, sourceOf } from '../../testing/browser-media.ts'
import { createAudioTransport } from '../output/audio-transport.ts'
import type { AudioCapture } from '../output/master-capture.ts'
import { addAudioPlanItem, emptyAudioPlan } from '../plan/audio-plan.ts'
import type { AudioPlan, AudioPlanItemInput } from '../plan/audio-plan.ts'
import { openSteppedPlayback, PATIENCE_MS } from '../testing/test-playback.ts'
import { audibleTicksAt, audioRuntimePosition, ticksOfFrame } from './audio-runtime.ts'
import type { AudioDemand, AudioRuntime } from './audio-runtime.ts'
import { createAudioRuntime, disposeAudioRuntime } from './create-audio-runtime.ts'
import { updateAudioRuntime } from './update-audio-runtime.ts'

const RATE = 48_000
/**
 * Rounded because positions and durations are compared as whole ticks.
 */
const seconds = (count: number): number => Math.round(count * TICKS_PER_SECOND)

const runtimes: AudioRuntime[] = []
afterEach(() => {
  // `splice(0)` empties the list as it hands it over, so no runtime is disposed again after the
  // next test.
  for (const runtime of runtimes.splice(0)) disposeAudioRuntime(runtime)
})

const open = (): AudioRuntime => {
  const output = createAudioTransport({ sampleRate: RATE })
  const runtime = createAudioRuntime({ id: 'preview', output })
  runtimes.push(runtime)
  return runtime
}

const openSound = async (
  fixture: Parameters<typeof media.soundFixture>[0],
): Promise<AudioSampleSource> => {
  const source = sourceOf(await media.soundFixture(fixture))
  return openAudioAsset({ assetId: 'tone', key: source.id, source })
}

const planOf = (source: AudioSampleSource, fields: Partial<AudioPlanItemInput> = {}): AudioPlan =>
  addAudioPlanItem(emptyAudioPlan(), {
    id: 'item',
    source,
    timelineStartTicks: 0,
    durationTicks: seconds(4),
    sourceStartTicks: 0,
    ...fields,
  })

const demandOf = (
  plan: AudioPlan,
  mode: AudioDemand['mode'],
  ticks = 0,
  generation = 1,
): AudioDemand => ({ plan, mode, position: { ticks, generation } })

/**
 * Each poll passes the demand in again, so the waiting itself drives the updates.
 */
const whenPlaying = (runtime: AudioRuntime, demand: AudioDemand) =>
  vi.waitUntil(() => updateAudioRuntime(runtime, demand).ready, {
    timeout: PATIENCE_MS,
    interval: 10,
  })

/**
 * -1 stands for no audible position, which keeps comparisons with real ticks false until there is
 * one.
 */
const heardTicks = (runtime: AudioRuntime): number =>
  audibleTicksAt(runtime, performance.now()) ?? -1

/** Where sound first rises above silence. */
const firstSoundOf = ({ channels: [left] }: AudioCapture): number =>
  left.findIndex((sample) => Math.abs(sample) > 0.01)

test('sound plays from the position on, pauses and goes on where it was', async () => {
  const playback = await openSteppedPlayback(planOf(await openSound({ seconds: 4 })), 2)
  const { runtime, audio } = playback
  playback.seek(seconds(1))
  playback.change({ mode: 'playing' })
  await playback.playOn(RATE / 2)
  const played = ticksOfFrame(runtime, audio.frame)
  playback.change({ mode: 'paused' })
  const paused = playback.update()
  expect(paused).toMatchObject({ state: 'paused', ready: true })
  expect(played).toBeGreaterThan(seconds(1.48))
  // Pausing puts the playhead about 0.02 s beyond the last played frame. A precision of -3 allows
  // a difference below 500 ticks.
  expect(paused.playheadTicks - played).toBeCloseTo(seconds(0.02), -3)
  await playback.playOn(RATE / 4)
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  // The quarter second that ran during the pause must not have moved the position.
  expect(audioRuntimePosition(runtime)).toBe(paused.playheadTicks)
})

test('playback ends with the plan', async () => {
  const runtime = open()
  const plan = planOf(await openSound({ seconds: 4 }))
  // Starting at 3.7 s leaves 0.3 s of the 4 s plan, so the end comes soon.
  const demand = demandOf(plan, 'playing', seconds(3.7))
  await whenPlaying(runtime, demand)
  await vi.waitUntil(() => updateAudioRuntime(runtime, demand).state === 'ended', PATIENCE_MS)
  expect(audioRuntimePosition(runtime)).toBe(seconds(4))
})

test('what is heard begins at its exact frame, with its fade', async () => {
  const source = await openSound({ extension: '.wav', seconds: 2 })
  const plan = planOf(source, {
    timelineStartTicks: seconds(0.5),
    durationTicks: seconds(1),
    fadeInSeconds: 0.2,
  })
  const playback = await openSteppedPlayback(plan, 2)
  const { output } = playback.runtime
  output.startCapture()
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  // Read only once playback is prepared, because the anchor can still move while nothing plays.
  const { frame } = playback.runtime.anchor
  await playback.playOn(1.2 * RATE)
  const capture = await output.stopCapture()
  // Tick 0 lies at the anchor's frame. The item starts 0.5 s later, 24000 frames on, counted from
  // the start of the capture.
  const start = frame - capture.startFrame + 0.5 * RATE
  const levelAt = (offset: number): number => {
    const from = start + offset * RATE
    // The peak over 480 frames, or 10 ms, so that a zero crossing of the tone does not pass for a
    // low level.
    return Math.max(...capture.channels[0].slice(from, from + 480).map(Math.abs))
  }
  // The fade rises from zero and crosses the threshold a little late, hence a tolerance of 1440
  // frames.
  expect(Math.abs(firstSoundOf(capture) - start)).toBeLessThan(RATE * 0.03)
  // The first window ends 0.1 s into the 0.2 s fade, where the gain is half; at 0.4 s the fade is
  // over.
  expect(levelAt(0.09) / levelAt(0.4)).toBeCloseTo(0.5, 1)
})

test('held sound is made ready and waits; a seek starts it elsewhere', async () => {
  const runtime = open()
  const plan = planOf(await openSound({ seconds: 4 }))
  await whenPlaying(runtime, demandOf(plan, 'held', seconds(1)))
  // Held sound may be ready, yet what is heard must not pass the requested second.
  expect(heardTicks(runtime)).toBeLessThanOrEqual(seconds(1))
  await whenPlaying(runtime, demandOf(plan, 'playing', seconds(2), 2))
  await vi.waitUntil(() => heardTicks(runtime) > seconds(2), PATIENCE_MS)
  // The position jumps from 2 s to 3 s under the same generation, which the runtime has to refuse.
  const moved = demandOf(plan, 'playing', seconds(3), 2)
  expect(() => updateAudioRuntime(runtime, moved)).toThrow('without incrementing its generation')
})

test('a source that cannot be read is told with its reason, and other sound goes on later', async () => {
  const runtime = open()
  const source = await openSound({ seconds: 2 })
  const error = new Error('gone')
  // Everything but the version and the reading is taken from the working source. The differing
  // version makes the two count as different sources when items are compared.
  const broken = planOf({
    ...source,
    version: 'broken',
    requestSamples: () => ({ error }) as never,
  })
  await vi.waitUntil(
    () => updateAudioRuntime(runtime, demandOf(broken, 'playing')).error === error,
    PATIENCE_MS,
  )
  // A later generation with the working source must become ready on the same runtime, so the
  // earlier failure may not stick.
  await whenPlaying(runtime, demandOf(planOf(source), 'playing', 0, 2))
})
