import type { SourceFrames } from './source-frames.ts'

/** Comparing every fourth frame of a hop finds the same place in a quarter of the time. */
const COMPARED_STEP = 4
const SMALLEST_ENERGY = 1e-20

/**
 * Every fourth frame, all channels in one row: what is compared at one place lies back to back. Of
 * 64 bits, because converting each sample at each place would take as long as the sums.
 */
type Strand = Float64Array

const strandOf = (channels: readonly Float32Array[], from: number, frames: number): Strand => {
  const count = channels.length
  const strand = new Float64Array(frames * count)
  for (let channel = 0; channel < count; channel += 1) {
    const samples = channels[channel]!
    for (let frame = 0; frame < frames; frame += 1) {
      strand[frame * count + channel] = samples[from + frame * COMPARED_STEP]!
    }
  }
  return strand
}

/** For each frame, the energy of all before it: that of any stretch is then one difference. */
const energyBefore = (strand: Strand, channels: number): Float64Array => {
  const sums = new Float64Array(strand.length / channels + 1)
  let sum = 0
  for (let frame = 1; frame < sums.length; frame += 1) {
    for (let at = (frame - 1) * channels; at < frame * channels; at += 1) sum += strand[at]! ** 2
    sums[frame] = sum
  }
  return sums
}

/**
 * How well the tail fits at the same place of all four strands, written to `likenesses`. The four
 * sums share the tail's samples, and the additions of one need not wait for those of another.
 */
const compare = (
  tail: Strand,
  [first, second, third, fourth]: readonly Strand[],
  from: number,
  likenesses: Float64Array,
): void => {
  let sum = 0
  let secondSum = 0
  let thirdSum = 0
  let fourthSum = 0
  for (let at = 0; at < tail.length; at += 1) {
    const sample = tail[at]!
    sum += sample * first![from + at]!
    secondSum += sample * second![from + at]!
    thirdSum += sample * third![from + at]!
    fourthSum += sample * fourth![from + at]!
  }
  likenesses[0] = sum
  likenesses[1] = secondSum
  likenesses[2] = thirdSum
  likenesses[3] = fourthSum
}

/** The source frame from `first` to `last` at which the wave goes on from the tail best. */
export const findContinuation = (
  { channels, start }: SourceFrames,
  tail: readonly Float32Array[],
  first: number,
  last: number,
): number => {
  const compared = Math.ceil(tail[0]!.length / COMPARED_STEP)
  const frames = compared + Math.ceil((last - first) / COMPARED_STEP)
  const strands = [0, 1, 2, 3].map((shift) => strandOf(channels, first - start + shift, frames))
  const energies = strands.map((strand) => energyBefore(strand, channels.length))
  const tailStrand = strandOf(tail, 0, compared)
  const tailEnergy = energyBefore(tailStrand, channels.length)[compared]!
  const likenesses = new Float64Array(COMPARED_STEP)
  let best = first
  let bestScore = -Infinity
  for (let candidate = first; candidate <= last; candidate += 1) {
    const shift = (candidate - first) % COMPARED_STEP
    const frame = (candidate - first - shift) / COMPARED_STEP
    if (shift === 0) compare(tailStrand, strands, frame * channels.length, likenesses)
    const sums = energies[shift]!
    const energy = (sums[frame + compared]! - sums[frame]!) * tailEnergy
    const score = likenesses[shift]! / Math.sqrt(Math.max(SMALLEST_ENERGY, energy))
    if (score > bestScore) {
      best = candidate
      bestScore = score
    }
  }
  return best
}
