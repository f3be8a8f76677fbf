/*
 * Checks the level arithmetic with small worked numbers, and the shared loads with promises that
 * stay pending, fail or resolve at once.
 */
import { expect, test, vi } from 'vitest'

import {
  audioPeaks,
  createPeakMeter,
  normalizePeaks,
  smoothPeaks,
  volumeEnvelope,
} from './peaks.ts'
import { createSharedLoads } from './shared-loads.ts'

test('a sound keeps its place when buckets do not divide it, however it arrives', () => {
  const samples = new Float32Array(1990)
  // Sample 1791 is where bucket 90 starts, as 90 × 1990 / 100 is 1791, so the first sound must
  // show up exactly there.
  samples.fill(0.5, 1791)
  const whole = audioPeaks(samples, 100)
  expect(whole.findIndex((level) => level > 0)).toBe(90)
  expect(whole.at(-1)).toBeCloseTo(0.5)
  const meter = createPeakMeter(samples.length, 100)
  // Buckets hold 19 or 20 samples, so blocks of 7 keep ending in the middle of one.
  for (let from = 0; from < samples.length; from += 7) meter.add(samples.subarray(from, from + 7))
  expect(meter.amplitudes).toEqual(whole)
})

test('levels are stretched, smoothed and faded', () => {
  expect(
    [
      [0, 0.2, 0.2],
      [0.3, 0.3],
      [0, 0],
    ].map(normalizePeaks),
  ).toEqual([
    [0, 1, 1],
    [0.5, 0.5],
    [0, 0],
  ])
  // The middle keeps 0.7 of itself and gains nothing from its silent neighbours; the ends are left
  // alone.
  expect(smoothPeaks([0, 1, 0])).toEqual([0, 0.7, 0])
  const envelope = { volume: 0.5, duration: 4, fadeInDuration: 2, fadeOutDuration: 1 }
  // The values fall at 0, 1, 2, 3 and 4 s. At 1 s the fade-in is half done, giving 0.5 × 0.5; at 3
  // s the fade-out is just about to begin.
  expect(volumeEnvelope([1, 1, 1, 1, 1], envelope)).toEqual([0, 0.25, 0.5, 0.5, 0])
})

test('a load is shared, and stops only when nobody is left to wait for it', async () => {
  const loads = createSharedLoads<number>(2)
  const start = vi.fn<(signal: AbortSignal) => Promise<number>>(() => new Promise<number>(() => {}))
  // Released and taken again before any microtask runs, so the load must survive.
  loads.take('song', start).release()
  const second = loads.take('song', start)
  await Promise.resolve()
  expect(start.mock.calls.map(([signal]) => signal.aborted)).toEqual([false])
  second.release()
  await Promise.resolve()
  expect(start.mock.calls[0]![0].aborted).toBe(true)
})

test('a failed load is tried again, and the least recently used result leaves first', async () => {
  const loads = createSharedLoads<string>(2)
  await expect(loads.take('a', () => Promise.reject(new Error('Gone'))).result).rejects.toThrow(
    'Gone',
  )
  // Taking "a" again makes "b" the oldest, so "b" leaves when "c" exceeds the capacity of 2.
  for (const key of ['a', 'b', 'a', 'c']) {
    const { result, release } = loads.take(key, async () => key)
    await result
    release()
  }
  expect(['a', 'b', 'c'].map(loads.peek)).toEqual(['a', undefined, 'c'])
})
