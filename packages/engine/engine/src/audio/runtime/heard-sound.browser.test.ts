import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'
import { afterEach, expect, test, vi } from 'vitest'

import { RangeReadError } from '../../bytes/index.ts'
import { openAudioAsset } from '../../containers/index.ts'
import type { AudioSampleSource, AudioSampleTime } from '../../containers/index.ts'
import { getDeviceBudgets } from '../../device/index.ts'
import { media, sourceOf } from '../../testing/browser-media.ts'
import { planOfflineAudio } from '../offline/plan-offline-audio.ts'
import { closeOfflineAudio, renderVoicesOffline } from '../offline/render-voices-offline.ts'
import { createAudioTransport } from '../output/audio-transport.ts'
import type { AudioCapture } from '../output/master-capture.ts'
import { addAudioPlanItem, emptyAudioPlan } from '../plan/audio-plan.ts'
import type { AudioPlan } from '../plan/audio-plan.ts'
import { createRampSound, RAMP_RATE } from '../testing/ramp-sound.ts'
import { createRandom } from '../../containers/testing/random.ts'
import { voiceMemoryBytes } from '../voices/voice-life-cycle.ts'
import { ticksOfFrame } from './audio-runtime.ts'
import type { AudioDemand, AudioRuntime } from './audio-runtime.ts'
import { createAudioRuntime, disposeAudioRuntime } from './create-audio-runtime.ts'
import { audioCoversPosition, updateAudioRuntime } from './update-audio-runtime.ts'

const PATIENCE_MS = 60_000

const seconds = (count: number): Tick => Math.round(count * TICKS_PER_SECOND)
const wait = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

const planOf = (...sources: AudioSampleSource[]): AudioPlan =>
  sources.reduce<AudioPlan>(
    (plan, source) =>
      addAudioPlanItem(plan, {
        id: source.id,
        source,
        timelineStartTicks: 0,
        durationTicks: source.durationTicks,
        sourceStartTicks: 0,
      }),
    emptyAudioPlan(),
  )

const runtimes: AudioRuntime[] = []
afterEach(() => {
  for (const runtime of runtimes.splice(0)) disposeAudioRuntime(runtime)
})

/** A playback whose whole output is captured. */
const openPlayback = async (plan: AudioPlan) => {
  const output = createAudioTransport({ sampleRate: RAMP_RATE })
  const runtime = createAudioRuntime({ id: 'heard', output })
  runtimes.push(runtime)
  await output.preparePlayers()
  output.startCapture()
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
      demand = { ...demand, position: { ticks, generation: demand.position.generation + 1 } }
      update()
    },
    whenReady: () => vi.waitUntil(() => update().ready, { timeout: PATIENCE_MS, interval: 5 }),
  }
}

const whenHeardFor = (runtime: AudioRuntime, time: number): Promise<unknown> => {
  const from = runtime.output.currentTime
  return vi.waitUntil(() => runtime.output.currentTime > from + time, PATIENCE_MS)
}

const heardAt = ({ channels, startFrame }: AudioCapture, frame: number): number[] =>
  channels.map((samples) => samples[frame - startFrame]!)

const framesOf = (ticks: Tick): number => (ticks * RAMP_RATE) / TICKS_PER_SECOND

/** Three cuts on one side of the output, one after another; a single late one on the other. */
const CUTS = [
  { side: 0, start: 0, length: 2, from: 0 },
  { side: 0, start: 2, length: 2.5, from: 5 },
  { side: 0, start: 5, length: 3, from: 1 },
  { side: 1, start: 1.5, length: 6, from: 0.5 },
] as const

test.each([1, 2, 3])(
  'whatever is done in what order, the right places sound (%i)',
  async (seed) => {
    const random = createRandom(seed)
    const sounds = ([0, 1] as const).map((side) =>
      createRampSound({ id: `side ${side}`, seconds: 8, side }),
    )
    const whole = CUTS.reduce(
      (plan, { side, start, length, from }, index) =>
        addAudioPlanItem(plan, {
          id: `cut ${index}`,
          source: sounds[side]!.source,
          timelineStartTicks: seconds(start),
          durationTicks: seconds(length),
          sourceStartTicks: seconds(from),
        }),
      emptyAudioPlan(),
    )
    const expectedAt = (plan: AudioPlan, ticks: Tick): number[] =>
      sounds.map(({ source, sampleAt }) => {
        const item = plan.items.find(
          ({ source: { id }, timelineStartTicks, durationTicks }) =>
            id === source.id &&
            timelineStartTicks <= ticks &&
            ticks < timelineStartTicks + durationTicks,
        )
        if (!item) return 0
        return sampleAt(framesOf(item.sourceStartTicks + ticks - item.timelineStartTicks))
      })
    const playback = await openPlayback(whole)
    const { runtime } = playback
    const seekAnywhere = (): void => playback.seek(seconds(random(70) / 10))
    const actions = [
      () => playback.change({ mode: 'playing' }),
      () => playback.change({ mode: 'paused' }),
      () => playback.change({ mode: 'held' }),
      seekAnywhere,
      () => {
        sounds[random(2)]!.availablePackets = random(300)
        seekAnywhere()
      },
      () => playback.change({ plan: { ...whole, items: whole.items.slice(random(3)) } }),
    ]
    /** What should be heard at a frame of the context, on either side. */
    const claims: { frame: number; expected: number[] }[] = []
    for (let step = 0; step < 16; step += 1) {
      actions[random(actions.length)]!()
      await wait(random(200))
      for (const sound of sounds) sound.availablePackets = Infinity
      if (random(2) === 0) continue
      if (runtime.state === 'ended') playback.seek(0)
      playback.change({ mode: 'playing' })
      await playback.whenReady()
      const { playSequence } = runtime
      await whenHeardFor(runtime, 0.08)
      if (runtime.state !== 'playing' || runtime.playSequence !== playSequence) continue
      const frame = Math.round((runtime.output.currentTime - 0.03) * RAMP_RATE)
      claims.push({ frame, expected: expectedAt(runtime.plan, ticksOfFrame(runtime, frame)) })
    }
    const capture = await runtime.output.stopCapture()
    expect(claims.length).toBeGreaterThan(2)
    const sounding = claims
      .flatMap(({ frame, expected }) =>
        heardAt(capture, frame).map((heard, side) => ({ heard, expected: expected[side]! })),
      )
      .filter(({ heard, expected }) => expected !== 0 || Math.abs(heard) > 1e-5)
    // A starved page may be late with its sound, which is silence; a wrong place is never right.
    const delivered = sounding.filter(({ heard }) => Math.abs(heard) > 1e-5)
    expect(delivered.length).toBeGreaterThanOrEqual(sounding.length / 2)
    for (const { heard, expected } of delivered) expect(heard).toBeCloseTo(expected, 4)
  },
)

const openFile = async (extension: string): Promise<AudioSampleSource> => {
  // Sound that is never the same twice, so that every shift shows.
  const options = ['-af', 'vibrato=f=3:d=0.9,tremolo=f=2', '-ar', '44100']
  const file = sourceOf(await media.soundFixture({ extension, seconds: 5, options }))
  return openAudioAsset({ assetId: extension, key: file.id, source: file })
}

test.each([
  ['.m4a', 1, true],
  ['.mp3', 0.5, true],
  ['.flac', 1.5, true],
  ['.wav', 2, false],
])('%s at speed %f sounds as it will be exported', async (extension, speed, preservePitch) => {
  const plan = addAudioPlanItem(emptyAudioPlan(), {
    id: 'item',
    source: await openFile(extension),
    timelineStartTicks: 0,
    durationTicks: seconds(4 / speed),
    sourceStartTicks: seconds(0.3),
    speed,
    preservePitch,
  })
  const from = seconds(0.9)
  const length = 0.6 * RAMP_RATE
  const format = { sampleRate: RAMP_RATE, channels: 2 }
  const exported = planOfflineAudio(format, plan, { startTicks: from, endTicks: seconds(1.6) })
  const { channels } = await renderVoicesOffline(exported, length)
  closeOfflineAudio(exported)

  const playback = await openPlayback(plan)
  playback.seek(from)
  await vi.waitUntil(
    () => playback.update() && audioCoversPosition(playback.runtime, 0.8),
    PATIENCE_MS,
  )
  playback.change({ mode: 'playing' })
  await playback.whenReady()
  const { frame } = playback.runtime.anchor
  await vi.waitUntil(
    () => playback.runtime.output.currentTime * RAMP_RATE > frame + length,
    PATIENCE_MS,
  )
  const capture = await playback.runtime.output.stopCapture()
  const heard = capture.channels[0].subarray(frame - capture.startFrame)
  const difference = channels![0]!.findIndex(
    // The fade of the output may reach a little into the sound.
    (sample, at) => at > 1000 && Math.abs(sample - heard[at]!) > 0.001,
  )
  expect(difference).toBe(-1)
})

test('sound that runs out waits for more and goes on at the very sample', async () => {
  const sound = createRampSound({ id: 'slow', seconds: 8, side: 0 })
  sound.availablePackets = 47
  const playback = await openPlayback(planOf(sound.source))
  const { runtime } = playback
  playback.change({ mode: 'playing' })
  await playback.whenReady()
  await vi.waitUntil(() => playback.update().state === 'held', PATIENCE_MS)
  const stoppedAt = playback.update().playheadTicks
  sound.availablePackets = Infinity
  await vi.waitUntil(() => playback.update().state === 'playing', PATIENCE_MS)
  const { frame } = runtime.anchor
  await whenHeardFor(runtime, 0.5)
  const capture = await runtime.output.stopCapture()
  // On a busy machine the order to go on may reach the audio thread late; the place must hold.
  const since = capture.channels[0].subarray(frame - capture.startFrame)
  const offset = since.findIndex((sample, index) => index >= 1000 && sample !== 0) + 1000
  expect(since[offset]).toBeCloseTo(sound.sampleAt(framesOf(stoppedAt) + offset), 4)
})

const lost = new RangeReadError('beyond the end', { retryable: false })

test.each<[string, Partial<AudioSampleSource>, string]>([
  ['has other channels than it says', { channels: 1 }, 'declares 1 channel(s) but decodes to 2'],
  [
    'no decoder takes',
    { decoderConfig: { codec: 'none', sampleRate: 48_000, numberOfChannels: 2 } },
    'codec',
  ],
  [
    'claims 255 channels',
    { channels: 255, decoderConfig: { codec: 'opus', sampleRate: 48_000, numberOfChannels: 255 } },
    '',
  ],
  [
    'claims no rate',
    { sampleRate: 0, decoderConfig: { codec: 'opus', sampleRate: 0, numberOfChannels: 2 } },
    '',
  ],
  ['is cut off', { requestSamples: () => ({ error: lost }) }, 'beyond the end'],
])('sound that %s fails alone, and the rest plays', async (_, broken, message) => {
  const good = createRampSound({ id: 'good', seconds: 8, side: 0 })
  const bad = createRampSound({ id: 'bad', seconds: 8, side: 1 })
  const playback = await openPlayback(planOf({ ...bad.source, ...broken }, good.source))
  playback.change({ mode: 'playing' })
  await playback.whenReady()
  const { error, retryable } = playback.update()
  expect([error?.message, retryable]).toEqual([expect.stringContaining(message), false])
  await whenHeardFor(playback.runtime, 0.5)
  expect(playback.update()).toMatchObject({ state: 'playing', continuous: true })
})

test('a long hole in the sound takes no memory', async () => {
  const { source } = createRampSound({ id: 'holed', seconds: 8, side: 0 })
  const shift = (sample: AudioSampleTime): AudioSampleTime => ({
    ...sample,
    timestampTicks: sample.timestampTicks + (sample.index < 50 ? 0 : seconds(1800)),
  })
  const holed: AudioSampleSource = {
    ...source,
    durationTicks: source.durationTicks + seconds(1800),
    sampleAt: (index) => {
      const sample = source.sampleAt(index)
      return sample && shift(sample)
    },
    requestSamples: (...request) => ({
      chunks: source
        .requestSamples(...request)
        .chunks!.map(({ sample, data }) => ({ sample: shift(sample), data })),
    }),
  }
  const playback = await openPlayback(planOf(holed))
  playback.change({ mode: 'playing' })
  await playback.whenReady()
  const [voice] = playback.runtime.voices.values()
  await vi.waitUntil(() => voice!.nextScheduleFrame > 30 * RAMP_RATE, 20_000)
  await whenHeardFor(playback.runtime, 1)
  expect(voiceMemoryBytes(voice!)).toBeLessThan(getDeviceBudgets().cpu.audioPcm)
})

test('a closed output is an error to retry, and can still be disposed of', async () => {
  const { source } = createRampSound({ id: 'closed', seconds: 8, side: 0 })
  const playback = await openPlayback(planOf(source))
  playback.change({ mode: 'playing' })
  await playback.whenReady()
  await playback.runtime.output.close()
  playback.seek(seconds(2))
  await vi.waitUntil(() => playback.update().error, PATIENCE_MS)
  expect(playback.update()).toMatchObject({ ready: false, retryable: true })
  disposeAudioRuntime(playback.runtime)
})

test('a hidden page does not wait for its picture', async () => {
  const { source } = createRampSound({ id: 'hidden', seconds: 8, side: 0 })
  const playback = await openPlayback(planOf(source))
  await playback.whenReady()
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitUntil(() => playback.runtime.state === 'playing', PATIENCE_MS)
  visibility.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitUntil(() => playback.runtime.state === 'held', PATIENCE_MS)
})
