/*
 * Reduces samples to one level per time bucket and reshapes those levels for drawing. The meter
 * keeps its running sums between calls to add, so blocks may end anywhere, but they must arrive in
 * order.
 */
import { clamp } from '../time/index.ts'

export type Wave = { peaks: readonly number[]; peaksPerSecond: number }

export type VolumeEnvelope = {
  volume: number
  duration: number
  fadeInDuration: number
  fadeOutDuration: number
}

const BUCKETS_PER_SECOND = 100
const MOST_BUCKETS = 100_000
const SILENCE = 0.001

/**
 * A sound of 2.5 s gets 250 buckets; an empty one still gets 1, and anything beyond 1000 s shares
 * the maximum.
 */
export function peakBucketCount(seconds: number): number {
  return clamp(Math.ceil(seconds * BUCKETS_PER_SECOND), 1, MOST_BUCKETS)
}

/** Sorts samples into buckets as they arrive, so that no file is ever held whole. */
export function createPeakMeter(sampleCount: number, bucketCount: number) {
  const amplitudes = Array.from({ length: bucketCount }, () => 0)
  // Rounding each start from the total keeps errors from piling up: with 1990 samples in 100
  // buckets, bucket 90 starts at 1791.
  const startOf = (bucket: number) => Math.floor((bucket * sampleCount) / bucketCount)
  let bucket = 0
  let position = 0
  let squares = 0
  let peak = 0

  function add(samples: Float32Array): void {
    let index = 0
    while (index < samples.length && bucket < bucketCount) {
      const end = startOf(bucket + 1)
      // Stops at the end of the block or of the bucket, whichever comes first.
      const until = Math.min(samples.length, index + end - position)
      position += until - index
      for (; index < until; index++) {
        const sample = samples[index]!
        squares += sample * sample
        peak = Math.max(peak, Math.abs(sample))
      }
      // The bucket is still open, so its sums wait for the next block.
      if (position < end) return
      // Mixes the root mean square with the peak, so a short click shows without filling the bar.
      // With fewer samples than buckets some are empty, and the minimum of 1 avoids dividing by
      // zero.
      const level = 0.7 * Math.sqrt(squares / Math.max(1, end - startOf(bucket))) + 0.3 * peak
      amplitudes[bucket++] = level < SILENCE ? 0 : Math.min(1, level)
      squares = peak = 0
    }
  }
  return { amplitudes, add }
}

export function audioPeaks(samples: Float32Array, bucketCount: number): number[] {
  const meter = createPeakMeter(samples.length, bucketCount)
  meter.add(samples)
  return meter.amplitudes
}

export function smoothPeaks(values: readonly number[], factor = 0.3): number[] {
  return values.map((value, index) => {
    if (index === 0 || index === values.length - 1) return value
    return value * (1 - factor) + ((values[index - 1]! + values[index + 1]!) / 2) * factor
  })
}

export function normalizePeaks(values: readonly number[]): number[] {
  const lowest = values.reduce((one, other) => Math.min(one, other), Infinity)
  const highest = values.reduce((one, other) => Math.max(one, other), -Infinity)
  // Equal levels leave no range to divide by, so they become half height, or stay at zero when
  // silent.
  if (highest === lowest) return values.map((value) => (value === 0 ? 0 : 0.5))
  return values.map((value) => (value - lowest) / (highest - lowest))
}

export function volumeEnvelope(
  values: readonly number[],
  { volume, duration, fadeInDuration, fadeOutDuration }: VolumeEnvelope,
): number[] {
  const fade = (seconds: number, length: number) => (length > 0 ? clamp(seconds / length, 0, 1) : 1)
  return values.map((value, index) => {
    // Spreads the values so that the first falls at 0 and the last exactly at the end; a single
    // value counts as time 0.
    const time = (index / Math.max(1, values.length - 1)) * duration
    const fades = fade(time, fadeInDuration) * fade(duration - time, fadeOutDuration)
    return Math.max(0, value) * Math.max(0, volume) * fades
  })
}
