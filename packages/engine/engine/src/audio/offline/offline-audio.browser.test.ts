/*
 * Renders small audio plans to samples through the offline path and checks what can be heard:
 * level, pitch, timing and silence. The tests mostly make a source from a media fixture or a
 * computed ramp, lay cuts of it on a timeline with planOf, and pass the plan to render, which
 * gives two channels at 48,000 frames a second. The helpers levelOf, pitchOf and toneStartOf then
 * turn samples into numbers to compare. Positions are in seconds in most tests, but in frames
 * where samples are compared one by one.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { audioSourceOfIndex, openAudioAsset, openVideoIndex } from '../../containers/index.ts'
import type { AudioSampleSource } from '../../containers/index.ts'
import { createRandom } from '../../containers/testing/random.ts'
import { media, sourceOf } from '../../testing/browser-media.ts'
import { addAudioPlanItem, emptyAudioPlan } from '../plan/audio-plan.ts'
import type { AudioPlan, AudioPlanItemInput } from '../plan/audio-plan.ts'
import { createRampSound } from '../testing/ramp-sound.ts'
import { offlineAudioFormat, planOfflineAudio } from './plan-offline-audio.ts'
import { closeOfflineAudio, renderVoicesOffline } from './render-voices-offline.ts'

const RATE = 48_000
const FORMAT = offlineAudioFormat({ sampleRate: RATE, numberOfChannels: 2 })
const seconds = (count: number): number => Math.round(count * TICKS_PER_SECOND)

const openSound = async (
  fixture: Parameters<typeof media.soundFixture>[0],
): Promise<AudioSampleSource> => {
  const source = sourceOf(await media.soundFixture(fixture))
  return openAudioAsset({ assetId: 'tone', key: source.id, source })
}

type Cut = Partial<AudioPlanItemInput> & { at: number; length: number; from?: number }

/**
 * The remaining fields of a cut are spread last, so a test can set speed or gain and also replace
 * any default above them. The ids follow the order of the cuts, so they differ within one plan.
 */
const planOf = (source: AudioSampleSource, ...cuts: Cut[]): AudioPlan =>
  cuts.reduce(
    (plan, { at, length, from = 0, ...fields }, index) =>
      addAudioPlanItem(plan, {
        id: `cut-${index}`,
        source,
        timelineStartTicks: seconds(at),
        durationTicks: seconds(length),
        sourceStartTicks: seconds(from),
        ...fields,
      }),
    emptyAudioPlan(),
  )

/**
 * Mixes the whole plan block by block and joins the blocks. The block size should not be heard in
 * the result, so tests pass odd sizes to put block ends in the middle of cuts. An error in an
 * outcome is thrown again, so that a test can expect the rejection.
 */
const render = async (plan: AudioPlan, blockFrames = RATE): Promise<Float32Array[]> => {
  const offline = planOfflineAudio(FORMAT, plan, { startTicks: 0, endTicks: plan.durationTicks })
  const blocks: Float32Array[][] = []
  while (offline.nextFrame < offline.frameCount) {
    const { channels, error } = await renderVoicesOffline(offline, blockFrames)
    if (error) throw error
    blocks.push(channels!)
  }
  closeOfflineAudio(offline)
  return [0, 1].map((channel) => Float32Array.from(blocks.flatMap((b) => [...b[channel]!])))
}

/**
 * The peak of a short window, not its mean. At 0.05 seconds it spans 2,400 frames, or 22 periods
 * of a 440 Hz tone, so the crest of the wave is in it wherever the window begins.
 */
const levelOf = (samples: Float32Array, at: number, length = 0.05): number =>
  Math.max(...samples.slice(at * RATE, (at + length) * RATE).map(Math.abs))

/**
 * Counts the upward zero crossings in a quarter of a second and multiplies by 4: 110 crossings
 * give 440 Hz. The result therefore moves in steps of 4 Hz.
 */
const pitchOf = (samples: Float32Array, at: number): number => {
  const part = samples.slice(at * RATE, (at + 0.25) * RATE)
  return part.filter((sample, index) => index > 0 && part[index - 1]! < 0 && sample >= 0).length * 4
}

test('cuts that follow each other in the source join without a seam', async () => {
  const source = await openSound({ extension: '.m4a', seconds: 3 })
  // Each cut begins in the source where the one before ends, so planOfflineAudio gives all three
  // the same stream. The single long cut is the measure for the joined ones.
  const cuts = [0, 1, 2].map((second) => ({ at: second, length: 1, from: second }))
  const [joined, whole] = [
    await render(planOf(source, ...cuts)),
    await render(planOf(source, { at: 0, length: 3 })),
  ]
  expect(joined[0]!.length).toBe(3 * RATE)
  const isSame = joined[0]!.every((sample, at) => Math.abs(sample - whole[0]![at]!) < 0.001)
  expect(isSame).toBe(true)
})

test.each([1, 2, 3, 4])('any plan mixes to the sum of its items (%i)', async (seed) => {
  const random = createRandom(seed)
  const sounds = ([0, 1] as const).map((side) =>
    createRampSound({ id: `side ${side}`, seconds: 10, side }),
  )
  const ticksPerFrame = TICKS_PER_SECOND / RATE
  const expected = [0, 1].map(() => new Float32Array(12 * RATE))
  let plan = emptyAudioPlan(12 * TICKS_PER_SECOND)
  let [at, from, length, side] = [0, 0, 0, 0]
  for (let item = 0; item < 60; item += 1) {
    const goesOn = random(3) > 0
    // An item that goes on starts at the end of the one before, both on the timeline and in the
    // source, which makes chains that share a stream. The others jump to a new place and may
    // overlap earlier items.
    at = goesOn ? at + length : random(8 * RATE)
    from = goesOn ? from + length : random(6 * RATE)
    side = goesOn ? side : random(2)
    // Kept within the 10 seconds of the source and the 12 of the plan. Once either end is reached
    // the length is 0, and items that go on are skipped until one jumps elsewhere.
    length = Math.min(1 + random(RATE), 10 * RATE - from, 12 * RATE - at)
    if (length <= 0) continue
    const { source, sampleAt } = sounds[side]!
    // An item with a gain of 0 is left out by planOfflineAudio, and it adds nothing to the
    // expected sum either.
    const gain = random(5) / 4
    plan = addAudioPlanItem(plan, {
      id: `item ${item}`,
      source,
      timelineStartTicks: at * ticksPerFrame,
      durationTicks: length * ticksPerFrame,
      sourceStartTicks: from * ticksPerFrame,
      gain,
    })
    for (let frame = 0; frame < length; frame += 1) {
      expected[side]![at + frame]! += sampleAt(from + frame) * gain
    }
  }
  const mixed = await render(plan, 1 + random(2 * RATE))
  mixed.forEach((samples, channel) => {
    // Finds the first frame that is off, or -1 for none. Comparing it together with the channel
    // makes a failure name the place.
    const wrong = samples.findIndex(
      (sample, frame) => Math.abs(sample - expected[channel]![frame]!) > 0.0001,
    )
    expect([channel, wrong]).toEqual([channel, -1])
  })
})

test('speed, gain and fades sound as in the preview, in both channels', async () => {
  const source = await openSound({ extension: '.wav', seconds: 4 })
  // The first two cuts differ only in preservePitch: at double speed the 440 Hz tone stays at 440
  // or rises to 880. Blocks of 30,000 frames do not line up with cuts of 48,000.
  const [left, right] = await render(
    planOf(
      source,
      { at: 0, length: 1, speed: 2, preservePitch: true },
      { at: 1, length: 1, speed: 2, preservePitch: false },
      { at: 2, length: 1, gain: 0.5, fadeOutSeconds: 0.5 },
      { at: 3, length: 1, muted: true },
    ),
    30_000,
  )
  expect([pitchOf(left!, 0.3), pitchOf(left!, 1.3)]).toEqual([440, 880])
  const full = levelOf(left!, 1.2)
  expect(levelOf(left!, 2.2) / full).toBeCloseTo(0.5, 1)
  // The fade runs from 2.5 to 3 seconds, so it is about half way here: a gain of 0.5 times 0.5
  // gives 0.25. The window is short because the level keeps falling.
  expect(levelOf(left!, 2.74, 0.01) / full).toBeCloseTo(0.25, 1)
  // Exactly 0, since a muted item never becomes an entry of the offline plan.
  expect(levelOf(left!, 3.2)).toBe(0)
  expect(right).toEqual(left)
})

test('a hole in the file stays silent, and what follows keeps its time', async () => {
  // The backslashes keep ffmpeg from reading the commas as the end of the filter. The text is
  // split at spaces, so no single option may contain one.
  const options = '-af aselect=not(between(t\\,1\\,2)) -c:a aac'.split(' ')
  const url = await media.videoFixture({ seconds: 3, options })
  const file = sourceOf(url)
  const index = await openVideoIndex({ assetId: 'clip', key: file.id, source: file })
  const [left] = await render(planOf(audioSourceOfIndex(index)!, { at: 0, length: 3 }))
  expect([0.5, 1.5, 2.5].map((at) => levelOf(left!, at) > 0.05)).toEqual([true, false, true])
  // The search starts at 1.3 seconds, past the tone before the hole, and so finds where the sound
  // comes back.
  const returns = left!.findIndex((sample, at) => at > 1.3 * RATE && Math.abs(sample) > 0.05)
  expect(returns / RATE).toBeCloseTo(2, 1)
})

/** A second of tone after so many of silence, in a video whose sound packets are changed. */
const changedSound = async (
  extension: string,
  silence: number,
  change: string,
  encoding: string[] = [],
) => {
  // The comparison gives 0 before the tone and 1 after it, which switches the sine on. 2764
  // radians a second are about 440 Hz.
  const sound = `aevalsrc='0.5*gt(t,${silence})*sin(2764*t)':s=48000:d=${silence + 1}`
  const picture = `color=red:size=64x64:duration=${silence + 1}`
  const inputs = ['-f', 'lavfi', '-i', picture, '-f', 'lavfi', '-i', sound]
  // A bitstream filter changes packets that are already encoded, so it can drop them or move their
  // times without touching the sound inside.
  const options = [...inputs, ...encoding, '-bsf:a', change]
  const file = sourceOf(await media.ffmpegFixture(extension, options))
  const index = await openVideoIndex({ assetId: 'clip', key: file.id, source: file })
  return audioSourceOfIndex(index)!
}

/**
 * The threshold lies below the tone's amplitude of 0.5 and well above faint coding noise. If
 * nothing is that loud, the index of -1 gives about 0 seconds, far from the expected start.
 */
const toneStartOf = (samples: Float32Array): number =>
  samples.findIndex((sample) => Math.abs(sample) > 0.3) / RATE

test.each([
  ['.webm', 'libopus'],
  ['.webm', 'libvorbis'],
  ['.mp4', 'aac'],
])('small holes in %s with %s do not add up', async (extension, codec) => {
  // Drops packets 24, 49 and so on, one in 25. With packets of 20 ms that is 20 of 500 in ten
  // seconds: closing up the holes would bring the tone 0.4 seconds early, far beyond the 0.03
  // allowed.
  const missing = "noise=drop='not(mod(n+1,25))'"
  const source = await changedSound(extension, 10, missing, ['-c:a', codec])
  const [left] = await render(planOf(source, { at: 0, length: 11 }))
  expect(Math.abs(toneStartOf(left!) - 10)).toBeLessThan(0.03)
})

test('packets that overlap are heard whole, and rounded times are no holes', async () => {
  // Of 20 ms each, and by turns 18 and 22 ms apart.
  const source = await changedSound('.webm', 1, 'setts=ts=TS-2*mod(N\\,2)')
  const [left] = await render(planOf(source, { at: 0, length: 2 }))
  const tone = left!.subarray(1.1 * RATE, 1.9 * RATE)
  const crossings = tone.filter((sample, at) => at > 0 && tone[at - 1]! < 0 && sample >= 0).length
  // 0.8 seconds of the tone have 351.9 periods, rounded to 352. Sound lost or repeated where
  // packets meet would disturb the count.
  expect(crossings).toBe(Math.round((0.8 * 2764) / (2 * Math.PI)))
})

test('sound full of clicks, whose packets differ in length, keeps its time', async () => {
  // Bursts of noise 2 ms long, one every 60 ms. They stop at 10 seconds, a second before the tone,
  // so the search below starts at 10.1 to miss them.
  const clicks = '0.9*lt(mod(t,0.06),0.002)*(random(0)*2-1)'
  const sound = `aevalsrc='if(lt(t,10),${clicks},gt(t,11)*sin(2764*t))':s=44100:d=12`
  const inputs = [
    '-f',
    'lavfi',
    '-i',
    'color=red:size=64x64:duration=12',
    '-f',
    'lavfi',
    '-i',
    sound,
  ]
  const url = await media.ffmpegFixture('.webm', [...inputs, '-c:v', 'libvpx', '-c:a', 'libvorbis'])
  const file = sourceOf(url)
  const index = await openVideoIndex({ assetId: 'clip', key: file.id, source: file })
  const [left] = await render(planOf(audioSourceOfIndex(index)!, { at: 0, length: 12 }))
  const toneStart = left!.findIndex((sample, at) => at > 10.1 * RATE && Math.abs(sample) > 0.3)
  expect(toneStart / RATE).toBeCloseTo(11, 1)
})

test('sound that decodes to another rate than it declares keeps its time and pitch', async () => {
  const { source, sampleAt } = createRampSound({ id: 'halved', seconds: 4, side: 0 })
  // Only the declared rate is halved; the samples stay as they were. At speed 1, output frame
  // 24,000 must still be source sample 24,000, where going by the declared rate would lead to
  // 12,000.
  const declared = { ...source, sampleRate: RATE / 2 }
  for (const speed of [1, 2]) {
    const cut = { at: 0, length: 1, speed, preservePitch: false }
    const [left] = await render(planOf(declared, cut))
    expect(left![RATE / 2]).toBeCloseTo(sampleAt((RATE / 2) * speed), 4)
  }
})

test('a read that fails or is cancelled ends the mix and says so', async () => {
  const source = await openSound({ seconds: 1 })
  // The error is returned, not thrown, which is the case that readPackets reports with the message
  // expected here.
  const failing = { ...source, readSamples: async () => ({ error: new Error('offline') }) }
  await expect(render(planOf(failing, { at: 0, length: 1 }))).rejects.toThrow(
    'Could not read encoded audio of tone',
  )
  const span = { startTicks: 0, endTicks: seconds(1) }
  const plan = planOfflineAudio(FORMAT, planOf(source, { at: 0, length: 1 }), span)
  // Aborted before the call, so the outcome must be a cancellation and carry neither channels nor
  // an error.
  const signal = AbortSignal.abort()
  expect(await renderVoicesOffline(plan, RATE, { signal })).toEqual({ cancelled: true })
  closeOfflineAudio(plan)
})

test('24-bit sound is heard at its own level and pitch', async () => {
  const source = await openSound({ extension: '.wav', options: ['-c:a', 'pcm_s24le'] })
  const [left] = await render(planOf(source, { at: 0, length: 1 }))
  expect(levelOf(left!, 0.5)).toBeCloseTo(0.125, 2)
  // A precision of -1 allows a difference below 5 Hz, which leaves room for one step of pitchOf.
  expect(pitchOf(left!, 0.5)).toBeCloseTo(440, -1)
})

test.each(['5.1(side)', 'quad', '2.1'])('a video in %s has its sound', async (layout) => {
  // Copies the first input channel to the first three of the layout, so that the tone is not in
  // one speaker alone.
  const everywhere = `pan=${layout}|c0=c0|c1=c0|c2=c0`
  const source = sourceOf(await media.videoFixture({ options: ['-af', everywhere] }))
  const video = await openVideoIndex({ assetId: layout, key: source.id, source })
  const [left] = await render(planOf(audioSourceOfIndex(video)!, { at: 0, length: 1 }))
  expect(pitchOf(left!, 0.5)).toBeCloseTo(440, -1)
})

test('a hole in a sound file is silent, and what follows keeps its time', async () => {
  const options = ['-af', "aselect='not(between(t,1,2))'"]
  const source = await openSound({ extension: '.m4a', seconds: 4, options })
  const [left] = await render(planOf(source, { at: 0, length: 3.9 }))
  // Looks on both sides of the hole, and twice after it, so sound that moved up to fill the hole
  // would be noticed at 1.5 seconds.
  expect([0.5, 1.5, 2.5, 3.5].map((at) => levelOf(left!, at) > 0.05)).toEqual([
    true,
    false,
    true,
    true,
  ])
})
