/*
 * Puts video samples, which come in decode order, into the order in which they are shown, and
 * packs both views into binary tables. `orderVideoSamples` runs first; its result then goes with
 * the same sample columns to `packOrderedVideo` and `shownUnitsOf`. A sample number counts in
 * decode order and a place in presentation order.
 */
import type { SampleColumns } from './sample-columns.ts'
import {
  createVideoSamplePacker,
  FRAME_INDEX_BYTES,
  videoFrameIndex,
  videoSampleTable,
} from './sample-tables.ts'
import type { VideoFrameIndex, VideoSampleTable } from './sample-tables.ts'

/** The part of a track's own time that is shown, in track units. */
export type MediaWindow = { mediaStart: number; mediaEnd: number }

export const WHOLE_MEDIA: MediaWindow = { mediaStart: 0, mediaEnd: Infinity }

export type OrderedVideoSamples = {
  /** Sample numbers in presentation order. */
  order: Uint32Array
  /**
   * The inverse of `order`: the place of each sample number.
   */
  ranks: Uint32Array
  /**
   * Once a sample is decoded, all places below its ready rank are decoded too.
   */
  readyRanks: Uint32Array
  reorderDepth: number
  first: number
  length: number
}

const presentationOrderOf = ({ times, length }: SampleColumns): Uint32Array => {
  const order = Uint32Array.from({ length }, (_, index) => index)
  order.sort((a, b) => times[a]! - times[b]!)
  // Equal times are neighbours after the sort, so comparing each pair finds any duplicate.
  for (let place = 1; place < length; place += 1) {
    const [a, b] = [order[place - 1]!, order[place]!]
    if (times[a] === times[b]) {
      throw new Error(`Video samples ${a} and ${b} share presentation time ${times[a]}`)
    }
  }
  return order
}

/** From each sample on, the lowest place that is still to be decoded. */
const readyRanksOf = (ranks: Uint32Array): Uint32Array => {
  const readyRanks = new Uint32Array(ranks.length)
  // Stored before the sample's own rank is taken in, so that only later samples count. Ranks 0, 3,
  // 1, 2 give ready ranks 1, 1, 2, 4; the last sample gets the full count, as nothing is left to
  // decode.
  let lowest = ranks.length
  for (let number = ranks.length - 1; number >= 0; number -= 1) {
    readyRanks[number] = lowest
    lowest = Math.min(lowest, ranks[number]!)
  }
  return readyRanks
}

export const orderVideoSamples = (
  samples: SampleColumns,
  { mediaStart, mediaEnd }: MediaWindow,
): OrderedVideoSamples => {
  const order = presentationOrderOf(samples)
  const ranks = new Uint32Array(samples.length)
  order.forEach((number, place) => {
    ranks[number] = place
  })
  const readyRanks = readyRanksOf(ranks)
  // By then `number + 1` samples are decoded and `ready` places are complete; the difference is
  // frames that wait for an earlier one. Ranks 0, 3, 1, 2 give 0, 1, 1, 0, so a depth of 1.
  let reorderDepth = 0
  readyRanks.forEach((ready, number) => {
    reorderDepth = Math.max(reorderDepth, number + 1 - ready)
  })
  const placeOf = (time: number): number => {
    const place = order.findIndex((number) => samples.times[number]! >= time)
    // A time after the last sample, such as the `Infinity` of `WHOLE_MEDIA`, gives the place
    // behind it. The frame at `mediaEnd` itself is left out.
    return place === -1 ? samples.length : place
  }
  const first = placeOf(mediaStart)
  const length = placeOf(mediaEnd) - first
  if (length < 1) throw new Error('Expected video frames inside the track edit')
  return { order, ranks, readyRanks, reorderDepth, first, length }
}

/** The tables that the engine reads, from samples and their order. */
export const packOrderedVideo = (
  samples: SampleColumns,
  ordered: OrderedVideoSamples,
  timescale: number,
): { samples: VideoSampleTable; frames: VideoFrameIndex } => {
  const packer = createVideoSamplePacker(samples.length)
  const frames = new DataView(new ArrayBuffer(samples.length * FRAME_INDEX_BYTES))
  for (let number = 0; number < samples.length; number += 1) {
    packer.add({
      offset: samples.offsets[number]!,
      size: samples.sizes[number]!,
      cts: samples.times[number]!,
      duration: samples.durations[number]!,
      isKeyframe: samples.keyframes[number] === 1,
      rank: ordered.ranks[number]!,
      readyRank: ordered.readyRanks[number]!,
    })
    // This table goes by place, so `number` serves as a place here and the entry is the sample
    // shown there.
    frames.setUint32(number * FRAME_INDEX_BYTES, ordered.order[number]!, true)
  }
  return {
    samples: videoSampleTable(packer.view, timescale),
    frames: videoFrameIndex(frames, ordered.first, ordered.length),
  }
}

/** The duration, in track units, of all frames that are shown. */
export const shownUnitsOf = (samples: SampleColumns, ordered: OrderedVideoSamples): number => {
  let units = 0
  for (const number of ordered.order.subarray(ordered.first, ordered.first + ordered.length)) {
    units += samples.durations[number]!
  }
  return units
}
