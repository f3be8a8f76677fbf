/*
 * Checks what a playback puts out by comparing rendered samples with the sources they must come
 * from. Most tests use ramp sounds, whose sample at a given frame can be computed, and an output
 * that is rendered in steps, so that the test decides how updates and the audio clock interleave.
 * The usual path is to change the mode or seek, wait until the playback is prepared, take the
 * frame of its anchor, render on and compare from there. Lowering availablePackets makes a source
 * run dry, and raising it again lets the sound go on. The last two tests open an ordinary
 * transport instead.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'
import { expect, test, vi } from 'vitest'

import { RangeReadError } from '../../bytes/index.ts'
import { openAudioAsset } from '../../containers/index.ts'
import type { AudioSampleSource, AudioSampleTime } from '../../containers/index.ts'
import { createRandom } from '../../containers/testing/random.ts'
import { getDeviceBudgets } from '../../device/index.ts'
import { media, sourceOf } from '../../testing/browser-media.ts'
import { planOfflineAudio } from '../offline/plan-offline-audio.ts'
import { closeOfflineAudio, renderVoicesOffline } from '../offline/render-voices-offline.ts'
import { createAudioTransport } from '../output/audio-transport.ts'
import { addAudioPlanItem, emptyAudioPlan } from '../plan/audio-plan.ts'
import type { AudioPlan } from '../plan/audio-plan.ts'
import { createRampSound, RAMP_RATE } from '../testing/ramp-sound.ts'
import {
  openPlayback,
  openSteppedPlayback,
  PATIENCE_MS,
  STEP_FRAMES,
} from '../testing/test-playback.ts'
import { voiceMemoryBytes } from '../voices/voice-life-cycle.ts'
import { ticksOfFrame } from './audio-runtime.ts'
import type { AudioRuntime } from './audio-runtime.ts'
import { disposeAudioRuntime } from './create-audio-runtime.ts'

/** After a change, what it ends fades out and what it begins fades in. */
const FADE_FRAMES = 0.04 * RAMP_RATE

/**
 * Rounded, since a product such as 0.3 times the tick rate need not come out whole in floating
 * point.
 */
const seconds = (count: number): Tick => Math.round(count * TICKS_PER_SECOND)

/**
 * The items all start at tick 0, so that several sources sound together.
 */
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

const framesOf = (ticks: Tick): number => (ticks * RAMP_RATE) / TICKS_PER_SECOND

/** Three cuts on one side of the output, one after another; a single late one on the other. */
const CUTS = [
  { side: 0, start: 0, length: 2, from: 0 },
  { side: 0, start: 2, length: 2.5, from: 5 },
  { side: 0, start: 5, length: 3, from: 1 },
  { side: 1, start: 1.5, length: 6, from: 0.5 },
] as const

// The seed decides the choices made by the test, so a failing number can be run again with the
// same actions, though the page's own timing may differ.
test.each([1, 2, 3, 4, 5])(
  'whatever is done in what order, the right places sound, without a gap (%i)',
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
    // A model of the output that looks only at the plan, not at voices. Second 2.5 of the whole
    // plan lies in the cut that starts at 2 and reads from 5, so side 0 expects source second 5.5;
    // side 1 expects 2.5 - 1.5 + 0.5 = 1.5.
    const expectedAt = (plan: AudioPlan, ticks: Tick): number[] =>
      sounds.map(({ source, sampleAt }) => {
        // The end is exclusive: at second 2 the second cut sounds already, and from 4.5 to 5 side
        // 0 has no item and must be silent.
        const item = plan.items.find(
          ({ source: { id }, timelineStartTicks, durationTicks }) =>
            id === source.id &&
            timelineStartTicks <= ticks &&
            ticks < timelineStartTicks + durationTicks,
        )
        if (!item) return 0
        return sampleAt(framesOf(item.sourceStartTicks + ticks - item.timelineStartTicks))
      })
    const playback = await openSteppedPlayback(whole, 20)
    const { runtime, audio } = playback
    // Lands on a tenth between second 0 and 6.9. The last cut of side 0 ends at 8, so there is
    // sound ahead wherever the seek goes.
    const seekAnywhere = (): void => playback.seek(seconds(random(70) / 10))
    const actions = [
      () => playback.change({ mode: 'playing' }),
      () => playback.change({ mode: 'paused' }),
      () => playback.change({ mode: 'held' }),
      seekAnywhere,
      () => {
        // Cut before the seek, so that the new position may lie where the source has nothing to
        // give. The loop below gives all packets back before it listens.
        sounds[random(2)]!.availablePackets = random(300)
        seekAnywhere()
      },
      () => playback.change({ plan: { ...whole, items: whole.items.slice(random(3)) } }),
    ]
    /** What must be heard at a frame of the context, on either side. */
    const claims: { frame: number; expected: number[] }[] = []
    // Claims are written down before their frames are rendered, from the anchor and plan that hold
    // at that moment, and compared only when the whole output can be read. The parameter is the
    // number of frames at the start of the step about which nothing is claimed.
    const listen = async (skipped: number): Promise<void> => {
      await playback.whenPrepared()
      // While the context does not run there is nothing to claim, and the step is not rendered.
      if (audio.output.state !== 'running') return
      // Two in every block that the audio thread renders.
      for (let at = skipped; at < STEP_FRAMES; at += 64) {
        const frame = audio.frame + at
        const isPlaying = runtime.state === 'playing'
        // In every state but playing, both sides must be silent.
        const expected = isPlaying ? expectedAt(runtime.plan, ticksOfFrame(runtime, frame)) : [0, 0]
        claims.push({ frame, expected })
      }
      await audio.render(STEP_FRAMES)
    }
    // Two seconds of frames stay in reserve, because one round can render almost half a second
    // unfed and then up to four steps.
    while (audio.framesLeft > 2 * RAMP_RATE) {
      actions[random(actions.length)]!()
      // Now and then the page is too busy to feed what plays.
      if (random(3) === 0) await audio.render(random(RAMP_RATE / 2))
      // The claims expect sound wherever the plan has some, so no source may stay short of packets
      // while they are checked.
      for (const sound of sounds) sound.availablePackets = Infinity
      runtime.requestUpdate()
      if (random(2) === 0) {
        // A playback that has ended has nothing left to play from where it stands, so it goes back
        // to the start first.
        if (runtime.state === 'ended') playback.seek(0)
        playback.change({ mode: 'playing' })
      }
      // Only the first step after the action leaves out the fade. The ones that follow claim from
      // their first frame, so that a gap between two steps shows as well.
      await listen(FADE_FRAMES)
      for (let more = random(4); more > 0; more -= 1) await listen(0)
    }
    const heard = await audio.finish()
    // The output is indexed by side and then by context frame, the same frames that the claims
    // carry.
    const wrong = claims.filter(({ frame, expected }) =>
      expected.some((sample, side) => Math.abs(sample - heard[side]![frame]!) > 1e-4),
    )
    expect(wrong).toEqual([])
    // Without this, a run in which hardly anything played would pass, since silence would meet
    // claims of silence.
    expect(claims.filter(({ expected }) => expected.some(Boolean)).length).toBeGreaterThan(1000)
  },
)

/**
 * The default filter, anull, hands the sound on unchanged; a case can put another in its place,
 * such as one that spreads it over 7.1 channels.
 */
const openFile = async (extension: string, filter = 'anull'): Promise<AudioSampleSource> => {
  // Sound that is never the same twice, so that every shift shows.
  const options = ['-af', `vibrato=f=3:d=0.9,tremolo=f=2,${filter}`, '-ar', '44100']
  const file = sourceOf(await media.soundFixture({ extension, seconds: 5, options }))
  return openAudioAsset({ assetId: extension, key: file.id, source: file })
}

test.each([
  ['.m4a', 1, true],
  ['.mp3', 0.5, true],
  ['.flac', 1.5, true],
  ['.wav', 2, false],
  ['.flac', 1, true, 'pan=7.1|FC=c0|BL=0.3*c0'],
])('%s at speed %f sounds as it will be exported', async (...sound) => {
  const [extension, speed, preservePitch, filter] = sound
  // The duration is divided by the speed, so each case uses four seconds of source from second
  // 0.3, within the five of the file: at speed 0.5 the item lasts eight seconds, at speed 2 it
  // lasts two.
  const plan = addAudioPlanItem(emptyAudioPlan(), {
    id: 'item',
    source: await openFile(extension, filter),
    timelineStartTicks: 0,
    durationTicks: seconds(4 / speed),
    sourceStartTicks: seconds(0.3),
    speed,
    preservePitch,
  })
  const from = seconds(0.9)
  const length = 0.6 * RAMP_RATE
  const format = { sampleRate: RAMP_RATE, channels: 2 }
  // The export is planned from second 0.9 to 1.6, a tenth of a second more than the 0.6 seconds
  // that are rendered and compared.
  const exported = planOfflineAudio(format, plan, { startTicks: from, endTicks: seconds(1.6) })
  const { channels } = await renderVoicesOffline(exported, length)
  closeOfflineAudio(exported)

  const playback = await openSteppedPlayback(plan, 2)
  // Starts at the same place as the export, in the middle of the item, so that both begin their
  // processing from the same source position.
  playback.seek(from)
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  // Taken once the playback is prepared: this context frame corresponds to sample 0 of the export.
  const { frame } = playback.runtime.anchor
  await playback.playOn(frame + length)
  const [heard] = await playback.audio.finish()
  // Finds the first sample that differs, so a failure tells where the two part; -1 means that none
  // does.
  const difference = channels![0]!.findIndex(
    (sample, at) => Math.abs(sample - heard![frame + at]!) > 0.001,
  )
  expect(difference).toBe(-1)
})

/** Completes when a voice waits for packets that its source does not have yet. */
const whenOutOfPackets = ({ voices }: AudioRuntime): Promise<unknown> =>
  vi.waitUntil(() => {
    const [voice] = voices.values()
    // An open demand alone is not enough, as the voice may still be processing sound that it has.
    return voice?.sampleDemand && !voice.pendingDsp
  }, PATIENCE_MS)

test('sound that runs out waits for more and goes on at the very sample', async () => {
  const sound = createRampSound({ id: 'slow', seconds: 8, side: 0 })
  sound.availablePackets = 60
  const playback = await openSteppedPlayback(planOf(sound.source), 4)
  const { runtime, audio } = playback
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  await whenOutOfPackets(runtime)
  const { frame: first } = runtime.anchor
  // Long enough for the 60 packets to run out, which the wait for the held state confirms.
  await audio.render(RAMP_RATE * 1.5)
  await vi.waitUntil(() => runtime.state === 'held', PATIENCE_MS)
  // While held, the playhead stands where the sound ran out; in frames this is the length that was
  // heard.
  const played = framesOf(playback.update().playheadTicks)
  sound.availablePackets = Infinity
  runtime.requestUpdate()
  await playback.whenPrepared()
  // The anchor is a new one after the wait. The frames between the end of the first part and this
  // one are the gap.
  const { frame: second } = runtime.anchor
  await playback.playOn(RAMP_RATE / 2)
  const [heard] = await audio.finish()
  const end = first + played
  // Ten milliseconds, as long as the runtime's own fades, are left out before the gap and after
  // it, where the gain is still moving.
  const ramp = 0.01 * RAMP_RATE
  // The offset is the context frame at which source frame 0 would lie. With a second anchor at
  // 60000 and 24000 frames played it is 36000, so context frame 60500 must carry source frame
  // 24500.
  const isRight = (from: number, to: number, offset: number): boolean =>
    heard!.subarray(from, to).every((sample, at) => {
      return Math.abs(sample - sound.sampleAt(from + at - offset)) < 1e-4
    })
  // Makes sure that enough was heard before the gap for the next comparison to mean something.
  expect(played).toBeGreaterThan(0.4 * RAMP_RATE)
  expect(isRight(first, end - ramp, first)).toBe(true)
  expect(Math.max(...heard!.subarray(end, second))).toBeLessThan(1e-6)
  expect(isRight(second + ramp, second + RAMP_RATE / 4, second - played)).toBe(true)
})

test('sound that ran out before the end is still waited for when the page notices after it', async () => {
  const sound = createRampSound({ id: 'slow', seconds: 1.4, side: 0 })
  sound.availablePackets = 60
  const playback = await openSteppedPlayback(planOf(sound.source), 4)
  const { runtime, audio } = playback
  const { requestUpdate } = runtime
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  await whenOutOfPackets(runtime)
  // Replies from the worklet ask for updates through this property, so with an empty function the
  // page does not react to the starvation while two seconds pass, beyond the sound's end at 1.4.
  runtime.requestUpdate = () => {}
  await audio.render(2 * RAMP_RATE)
  runtime.requestUpdate = requestUpdate
  // The clock is past the end of the plan, but part of the sound was not heard, so the state must
  // be held and not ended.
  expect(playback.update().state).toBe('held')
  sound.availablePackets = Infinity
  await playback.whenReady()
  await playback.playOn(RAMP_RATE)
  expect(playback.update()).toMatchObject({ state: 'ended', playheadTicks: seconds(1.4) })
})

test('a playback ends once, also when the clock passes its end during an update', async () => {
  const { source } = createRampSound({ id: 'short', seconds: 1, side: 0 })
  const playback = await openSteppedPlayback(planOf(source), 2)
  const { output } = playback.audio
  playback.change({ mode: 'playing' })
  await playback.playOn(0.9 * RAMP_RATE)
  const { currentTime, outputTimestamp } = output
  const late = currentTime + 1
  output.outputTimestamp = () => ({ ...outputTimestamp(), contextTime: late })
  // The first read of the clock still gives the old time and each later one a time one second on,
  // so the end is passed between two reads of a single update.
  vi.spyOn(output, 'currentTime', 'get').mockReturnValue(late).mockReturnValueOnce(currentTime)
  playback.update()
  const ended = { state: 'ended', playheadTicks: seconds(1) }
  // Two further updates must agree on the end and on a playhead at exactly one second, not beyond
  // it.
  expect([playback.update(), playback.update()]).toMatchObject([ended, ended])
})

test('sound whose read failed for a while starts by itself', async () => {
  const sound = createRampSound({ id: 'offline', seconds: 8, side: 0 })
  const { requestSamples } = sound.source
  const offline = new RangeReadError('offline', { retryable: true })
  let failures = 0
  const source: AudioSampleSource = {
    ...sound.source,
    // The first and second request fail and the third reaches the source, as the counter is
    // compared before it grows.
    requestSamples: (...request) =>
      failures++ < 2 ? { error: offline } : requestSamples(...request),
  }
  const playback = await openSteppedPlayback(planOf(source), 1)
  playback.change({ mode: 'playing' })
  // The wait is the check: after the change to playing, the test does nothing that would start
  // another try.
  await playback.whenPrepared()
})

test('sound that is ready starts however late the page hears that the output runs', async () => {
  const sound = createRampSound({ id: 'slow', seconds: 8, side: 0 })
  sound.availablePackets = 60
  const playback = await openSteppedPlayback(planOf(sound.source), 3)
  const { runtime, audio } = playback
  const { resume } = audio.output
  playback.update()
  await whenOutOfPackets(runtime)
  // The sound is ready and the output asleep before playing is asked for, so that the start
  // depends on the resume below.
  await vi.waitUntil(() => audio.output.state === 'suspended', PATIENCE_MS)
  // Resolves only after another 1.5 seconds are rendered, so by the time the page learns that the
  // output runs, its clock has moved far on.
  audio.output.resume = async () => {
    await resume()
    await audio.render(1.5 * RAMP_RATE)
  }
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
})

test('what a voice fetches stays asked for while it processes what came before', async () => {
  const sound = createRampSound({ id: 'slow', seconds: 8, side: 0 })
  sound.availablePackets = 47
  const requested = vi.spyOn(sound.source, 'requestSamples')
  const playback = await openSteppedPlayback(planOf(sound.source), 2)
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  await whenOutOfPackets(playback.runtime)
  const [voice] = playback.runtime.voices.values()
  const startTicks = sound.source.sampleAt(voice!.nextSampleIndex)!.timestampTicks
  const channels = [0, 1].map(() => new Float32Array(20_480))
  // Decoded sound added by hand where the next packet would start gives the voice something to
  // process while its demand is still open.
  voice!.decoded.add({ startTicks, sampleRate: RAMP_RATE, channels })
  // Forgets the requests made so far, so that only those of the one update below are counted.
  requested.mockClear()
  playback.update()
  // Both must happen in the same update: processing has begun, and the open demand was asked for
  // once more.
  expect([voice!.pendingDsp, requested.mock.calls.length]).toEqual([true, 1])
})

/**
 * Not retryable, unlike the offline error above, so the voice has to give up on it.
 */
const lost = new RangeReadError('beyond the end', { retryable: false })

// Each case replaces fields of a source that would otherwise play, and names a text that the
// error's message must contain.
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
  // The broken source comes first in the plan, so the good one has to get through behind it.
  const plan = planOf({ ...bad.source, ...broken }, good.source)
  const playback = await openSteppedPlayback(plan, 2)
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  const { error, retryable } = playback.update()
  expect([error?.message, retryable]).toEqual([expect.stringContaining(message), false])
  // An unchanged number after half a second shows that the failure of one voice did not make the
  // other start over.
  const { playSequence } = playback.runtime
  await playback.playOn(0.5 * RAMP_RATE)
  await playback.whenPrepared()
  expect(playback.update()).toMatchObject({ state: 'playing', continuous: true })
  expect(playback.runtime.playSequence).toBe(playSequence)
})

test('a long hole in the sound takes no memory', async () => {
  const { source } = createRampSound({ id: 'holed', seconds: 8, side: 0 })
  // Packets from index 50 on move half an hour later, while the ones before keep their times,
  // which leaves the hole between them.
  const shift = (sample: AudioSampleTime): AudioSampleTime => ({
    ...sample,
    timestampTicks: sample.timestampTicks + (sample.index < 50 ? 0 : seconds(1800)),
  })
  const holed: AudioSampleSource = {
    ...source,
    durationTicks: source.durationTicks + seconds(1800),
    // Shifted in the same way as the chunks below, so that the index and the data agree on where a
    // packet lies.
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
  const playback = await openSteppedPlayback(planOf(holed), 3)
  playback.change({ mode: 'playing' })
  await playback.whenPrepared()
  const [voice] = playback.runtime.voices.values()
  await playback.playOn(RAMP_RATE)
  // Thirty seconds lie far beyond the eight of actual sound, so the voice can only get there by
  // scheduling past the start of the hole.
  await vi.waitUntil(() => voice!.nextScheduleFrame > 30 * RAMP_RATE, PATIENCE_MS)
  await playback.playOn(RAMP_RATE)
  playback.update()
  // Filled with silence as stereo floats at 48 kHz, the hole would take 1800 * 48000 * 8 =
  // 691200000 bytes.
  expect(voiceMemoryBytes(voice!)).toBeLessThan(getDeviceBudgets().cpu.audioPcm)
})

test('a closed output is an error to retry, and can still be disposed of', async () => {
  const { source } = createRampSound({ id: 'closed', seconds: 8, side: 0 })
  const playback = openPlayback(planOf(source), createAudioTransport({ sampleRate: RAMP_RATE }))
  playback.change({ mode: 'playing' })
  await playback.whenReady()
  await playback.runtime.output.close()
  // The seek makes the playback prepare sound anew, now on an output that is closed.
  playback.seek(seconds(2))
  await vi.waitUntil(() => playback.update().error, PATIENCE_MS)
  expect(playback.update()).toMatchObject({ ready: false, retryable: true })
  // Disposal closes the output a second time, which has to be bearable here.
  disposeAudioRuntime(playback.runtime)
})

test('a hidden page does not wait for its picture', async () => {
  const { source } = createRampSound({ id: 'hidden', seconds: 8, side: 0 })
  const playback = openPlayback(planOf(source), createAudioTransport({ sampleRate: RAMP_RATE }))
  await playback.whenReady()
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  // Replacing the getter fires no event of its own, so it is sent by hand, here and after the
  // restore.
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitUntil(() => playback.runtime.state === 'playing', PATIENCE_MS)
  visibility.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  // The mode is not changed in this test; visibility alone takes the playback from held to playing
  // and back.
  await vi.waitUntil(() => playback.runtime.state === 'held', PATIENCE_MS)
})
