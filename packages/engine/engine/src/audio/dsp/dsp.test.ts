/*
 * Checks resampling, stretching and mixing on sound whose result can be computed. Tones are fed in
 * pieces and drained by `runAll`, so the seams between pieces are tested along with level, pitch
 * and length. Mixing is checked on single frames, one layout at a time.
 */
import { describe, expect, test } from 'vitest'

import {
  createResampler,
  createStretcher,
  mixChannels,
  MOST_OUTPUT_FRAMES,
  resampleAudio,
  stretchAudio,
} from './index.ts'
import type { Channels } from './index.ts'

const RATE = 48_000

/** Runs a computation that pauses now and then, without pausing. */
const runToEnd = <Result>(computation: Generator<void, Result>): Result => {
  // The pauses carry no value; only the last step holds the result.
  let step = computation.next()
  while (!step.done) step = computation.next()
  return step.value
}

const tone = (frequency: number, rate: number, frames: number): Float32Array<ArrayBuffer> =>
  Float32Array.from({ length: frames }, (_, at) => Math.sin((2 * Math.PI * frequency * at) / rate))

/**
 * Takes the first channel alone, which is enough because the sources here are mono.
 */
const join = (pieces: Channels[]): Float32Array =>
  Float32Array.from(pieces.flatMap(([first]) => [...first!]))

/**
 * Empty channels bring no new source and only ask for more output; `isFinal` says that no more
 * source will come.
 */
type Process = (channels: Channels, isFinal: boolean) => Channels

/** Feeds a source in pieces and takes everything that comes. */
const runAll = (process: Process, source: Float32Array<ArrayBuffer>, pieceFrames: number) => {
  const outputs: Channels[] = []
  const take = (channels: Channels, isFinal: boolean): void => {
    let output = process(channels, isFinal)
    // One call may return only part of what is ready, so it is asked again until a piece is empty.
    // Even an empty piece needs its first channel.
    while (output[0]!.length > 0) {
      outputs.push(output)
      output = process([], isFinal)
    }
  }
  // 5000 frames in pieces of 777 make six full pieces and a last one of 338.
  for (let at = 0; at < source.length; at += pieceFrames) {
    take([source.slice(at, at + pieceFrames)], false)
  }
  take([], true)
  return { samples: join(outputs), pieces: outputs.map(([first]) => first!.length) }
}

const resampler = (sourceRate: number, targetRate: number, outputFrames: number): Process => {
  const state = createResampler({ sourceRate, targetRate, channels: 1, outputFrames })
  return (channels, isFinal) => runToEnd(resampleAudio(state, channels, isFinal))
}

describe('resampling', () => {
  test('the same rate copies the source, whatever pieces it comes in', () => {
    const source = tone(440, RATE, 5000)
    expect(runAll(resampler(RATE, RATE, 5000), source, 777).samples).toEqual(source)
  })

  test.each([
    [44_100, 48_000],
    [48_000, 44_100],
    [96_000, 48_000],
  ])('a tone of %i Hz sampling keeps its pitch and level at %i Hz', (from, to) => {
    // Half a second at either rate: 22,050 frames at 44,100 Hz should become 24,000 at 48,000 Hz.
    const source = tone(1000, from, from / 2)
    const { samples } = runAll(resampler(from, to, to / 2), source, 4096)
    expect(samples.length).toBe(to / 2)
    const expected = tone(1000, to, to / 2)
    // The tone starts and stops abruptly, so 100 frames at each end are not compared.
    const inner = samples.slice(100, -100)
    inner.forEach((sample, at) => expect(Math.abs(sample - expected[at + 100]!)).toBeLessThan(0.01))
  })

  test('silence after the source comes in pieces of bounded size', () => {
    // Only 100 frames have a source; the other 99,900 asked for must be filled with silence.
    const { samples, pieces } = runAll(resampler(RATE, RATE, 100_000), tone(440, RATE, 100), 100)
    expect(samples.length).toBe(100_000)
    expect(Math.max(...pieces)).toBeLessThanOrEqual(MOST_OUTPUT_FRAMES)
    expect(samples.slice(200).every((sample) => sample === 0)).toBe(true)
  })
})

/** By counting how often the wave rises through zero. */
const pitchOf = (samples: Float32Array): number => {
  let rises = 0
  samples.forEach((sample, at) => {
    if (at > 0 && samples[at - 1]! < 0 && sample >= 0) rises += 1
  })
  return (rises * RATE) / samples.length
}

test.each([0.5, 2])('at speed %f a tone lasts its time and keeps its pitch', (speed) => {
  const source = tone(440, RATE, RATE)
  // Speed 0.5 turns 48,000 frames into 96,000, speed 2 into 24,000.
  const outputFrames = RATE / speed
  const state = createStretcher(RATE, 1, speed, outputFrames)
  const process: Process = (channels, isFinal) => runToEnd(stretchAudio(state, channels, isFinal))
  const { samples } = runAll(process, source, 20_000)
  expect(samples.length).toBe(outputFrames)
  expect(samples.slice(0, 480)).toEqual(source.slice(0, 480))
  // A precision of -1 allows a difference of less than 5 Hz.
  expect(pitchOf(samples.slice(0, -2000))).toBeCloseTo(440, -1)
  // The sine moves by at most about 0.058 from one frame to the next; a step beyond 0.086 betrays
  // a bad seam.
  const steepest = (2 * Math.PI * 440) / RATE
  const jump = samples
    .slice(0, -2000)
    .findIndex((sample, at) => at > 0 && Math.abs(sample - samples[at - 1]!) > steepest * 1.5)
  expect(jump).toBe(-1)
})

test('channels are mixed by the rules of their speaker layouts', () => {
  const mix = (source: number[], outputs: number): number[] => {
    // The mix goes to the second frame, which already holds 1: subtracting that afterwards shows
    // that sound was added, not written over.
    const destination = Array.from({ length: outputs }, () => new Float32Array([0, 1]))
    const input = source.map((sample) => Float32Array.from([sample]))
    mixChannels(destination, 1, input, 0, Float32Array.from([0.5]))
    return destination.map((samples) => Number((samples[1]! - 1).toFixed(3)))
  }
  expect(mix([0.8], 2)).toEqual([0.4, 0.4])
  // Both channels at half weight give 0.6, and the gain of 0.5 makes it 0.3.
  expect(mix([0.8, 0.4], 1)).toEqual([0.3])
  // Low frequencies are left out of the mix.
  expect(mix([0, 0, 0, 1, 0, 0], 2)).toEqual([0, 0])
  // Left gets 0.2 plus 0.707 of the centre, halved by the gain to 0.454.
  expect(mix([0.2, 0, 1, 1, 0, 0], 2)).toEqual([0.454, 0.354])
  // Three channels have no entry in the table, so the first two pass one to one and the third is
  // dropped.
  expect(mix([0.2, 0.4, 0.6], 2)).toEqual([0.1, 0.2])
  expect(mix([0, 0, 1, 1, 0.2, 0, 0.2, 0], 2)).toEqual([0.495, 0.354])
  expect(mix([0.2, 0, 0.5, 1, 0.2, 0, 0, 0.2], 1)).toEqual([0.421])
})
