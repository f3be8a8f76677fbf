/**
 * Every fact about single encoded samples, in little-endian tables of fixed-size records: an hour of
 * video has hundreds of thousands of them, too many for an object each. The tables are stored byte
 * for byte in the metadata cache. Times are in units of the table's timescale.
 */

export type VideoSampleTable = {
  /**
   * Records of VIDEO_SAMPLE_BYTES each; a sample's number is its place in this table.
   */
  readonly view: DataView
  readonly length: number
  readonly timescale: number
}

/** Sample numbers in presentation order; `first` and `length` select those that are shown. */
export type VideoFrameIndex = {
  readonly view: DataView
  /**
   * The place in the view of the first frame that is shown. Entries outside the selected range
   * stay in the view, so places in it and places among the shown frames differ by this number.
   */
  readonly first: number
  readonly length: number
}

/**
 * One record for each sample number, with a size of zero where a sample has no alpha data.
 */
export type AlphaSampleTable = { readonly view: DataView; readonly length: number }

/**
 * Two tables, because the bytes of a packet may lie in several pieces of the file: a packet record
 * names its first segment and how many follow in a row.
 */
export type AudioSampleTable = {
  readonly samples: DataView
  readonly segments: DataView
  readonly length: number
  readonly timescale: number
}

export type ByteSpan = { offset: number; size: number }

export type VideoSample = ByteSpan & {
  sampleNumber: number
  /**
   * The last keyframe at or before this sample, where decoding has to start to reach it; a
   * keyframe names itself.
   */
  keyframeSampleNumber: number
  cts: number
  duration: number
  timescale: number
  isKeyframe: boolean
  /** The place in presentation order. */
  rank: number
  /** Once this sample is decoded, every frame whose rank is lower can be shown. */
  readyRank: number
}

export type AudioSample = {
  sampleNumber: number
  segments: ByteSpan[]
  size: number
  cts: number
  duration: number
  timescale: number
}

/**
 * What a caller has to supply. The sample number and the keyframe number come from the order of
 * adding, and the timescale belongs to the whole table.
 */
export type VideoSampleFacts = Pick<
  VideoSample,
  'offset' | 'cts' | 'size' | 'duration' | 'isKeyframe' | 'rank' | 'readyRank'
>

export type AudioPacketFacts = Pick<AudioSample, 'segments' | 'cts' | 'duration'>

/**
 * Offset and cts take 8 bytes each; size, duration, keyframe number, flags, rank and ready rank
 * take 4 each, which makes 40. The packer and readVideoSample both spell out these positions and
 * have to change together.
 */
const VIDEO_SAMPLE_BYTES = 40
export const FRAME_INDEX_BYTES = 4
/**
 * 8 bytes of offset and 4 of size, the same layout as an audio segment.
 */
export const ALPHA_SAMPLE_BYTES = 12
/**
 * 8 bytes of cts, then 4 each for the duration, the first segment and the number of segments.
 */
const AUDIO_SAMPLE_BYTES = 20
export const AUDIO_SEGMENT_BYTES = 12

const KEYFRAME_FLAG = 1

/**
 * Above this limit a number can no longer hold every integer, and an offset could silently point
 * to a neighbouring byte.
 */
const toSafeInteger = (value: bigint, what: string): number => {
  if (value > BigInt(Number.MAX_SAFE_INTEGER)) {
    throw new Error(`${what} ${value} exceeds Number.MAX_SAFE_INTEGER`)
  }
  return Number(value)
}

/**
 * This is 2 ** 21 - 1. With an upper half up to this value, any lower half still gives a safe
 * integer.
 */
const HIGHEST_SAFE_HALF = Math.floor(Number.MAX_SAFE_INTEGER / 2 ** 32)

/** Two halves are several times faster to read and write than one big integer. */
const readU64 = (view: DataView, at: number, what: string): number => {
  const high = view.getUint32(at + 4, true)
  // Values this large always end in the error; the slower big integer is read only so that the
  // message shows the exact number.
  if (high > HIGHEST_SAFE_HALF) return toSafeInteger(view.getBigUint64(at, true), what)
  // Multiplied rather than shifted, since shifts work on 32 bits only. An upper half of 1 and a
  // lower half of 5 give 4294967301.
  return high * 2 ** 32 + view.getUint32(at, true)
}

/** Refuses what could not be read back: a damaged file has to fail while it is opened. */
const writeU64 = (view: DataView, at: number, value: number, what: string): void => {
  if (value > Number.MAX_SAFE_INTEGER) toSafeInteger(BigInt(value), what)
  // The reverse of readU64: 4294967301 is split into 5 here and 1 in the upper half.
  view.setUint32(at, value % 2 ** 32, true)
  view.setUint32(at + 4, Math.floor(value / 2 ** 32), true)
}

const checkIndex = (kind: string, index: number, length: number): void => {
  // Fractions and NaN are refused too, as they would lead to a position that is not the start of a
  // record.
  if (!Number.isInteger(index) || index < 0 || index >= length) {
    throw new RangeError(`${kind} sample index ${index} out of range [0, ${length})`)
  }
}

/** A writer for readers that know their samples one after another and their number beforehand. */
export const createVideoSamplePacker = (
  length: number,
): { add(sample: VideoSampleFacts): void; readonly view: DataView } => {
  // The buffer has its final size from the start: one sample too many makes the DataView throw,
  // and samples that are not added stay zero. The view can be taken at any time but is complete
  // only after the last one.
  const view = new DataView(new ArrayBuffer(length * VIDEO_SAMPLE_BYTES))
  let sampleNumber = 0
  let keyframe = 0
  return {
    view,
    add(sample) {
      const at = sampleNumber * VIDEO_SAMPLE_BYTES
      // Set before the record is written, so that a keyframe refers to itself. With keyframes at 0
      // and 3, samples 0 to 4 store 0, 0, 0, 3, 3; samples ahead of the first keyframe store 0.
      if (sample.isKeyframe) keyframe = sampleNumber
      writeU64(view, at, sample.offset, 'video sample offset')
      writeU64(view, at + 8, sample.cts, 'video sample cts')
      view.setUint32(at + 16, sample.size, true)
      view.setUint32(at + 20, sample.duration, true)
      view.setUint32(at + 24, keyframe, true)
      view.setUint32(at + 28, sample.isKeyframe ? KEYFRAME_FLAG : 0, true)
      view.setUint32(at + 32, sample.rank, true)
      view.setUint32(at + 36, sample.readyRank, true)
      sampleNumber += 1
    },
  }
}

export const packVideoSamples = (samples: readonly (VideoSampleFacts | undefined)[]): DataView => {
  const packer = createVideoSamplePacker(samples.length)
  for (let index = 0; index < samples.length; index += 1) {
    const sample = samples[index]
    // A gap cannot be skipped, because every later sample would move to a lower number.
    if (!sample) throw new Error(`Missing video sample at index ${index}`)
    packer.add(sample)
  }
  return packer.view
}

/** As for video samples; the bytes of a packet follow it, a segment at a time. */
export const createAudioSamplePacker = (length: number, segmentCount: number) => {
  const samples = new DataView(new ArrayBuffer(length * AUDIO_SAMPLE_BYTES))
  const segments = new DataView(new ArrayBuffer(segmentCount * AUDIO_SEGMENT_BYTES))
  let nextSample = 0
  let nextSegment = 0
  return {
    // To be called before the segments of the packet are added, because the next free segment is
    // noted as its first. Packets of two segments and one segment get the first segments 0 and 2.
    addPacket(cts: number, duration: number, ownSegments: number): void {
      const at = nextSample * AUDIO_SAMPLE_BYTES
      writeU64(samples, at, cts, 'audio sample cts')
      samples.setUint32(at + 8, duration, true)
      samples.setUint32(at + 12, nextSegment, true)
      samples.setUint32(at + 16, ownSegments, true)
      nextSample += 1
    },
    addSegment(offset: number, size: number): void {
      writeU64(segments, nextSegment * AUDIO_SEGMENT_BYTES, offset, 'audio segment offset')
      segments.setUint32(nextSegment * AUDIO_SEGMENT_BYTES + 8, size, true)
      nextSegment += 1
    },
    // The length is the one given at the start and not the number of packets added, so exactly
    // that many have to be added first.
    finish: (timescale: number): AudioSampleTable => ({ samples, segments, length, timescale }),
  }
}

export const packAudioSamples = (
  packets: readonly AudioPacketFacts[],
  timescale: number,
): AudioSampleTable => {
  // The segments are counted beforehand, as the packer cannot enlarge its buffers.
  const segmentCount = packets.reduce((sum, { segments }) => sum + segments.length, 0)
  const packer = createAudioSamplePacker(packets.length, segmentCount)
  packets.forEach(({ cts, duration, segments }, index) => {
    // A packet without segments would have nothing to read or decode, so it fails here, with its
    // number, rather than during playback.
    if (segments.length === 0) throw new Error(`Audio sample ${index} has no bytes`)
    packer.addPacket(cts, duration, segments.length)
    for (const { offset, size } of segments) packer.addSegment(offset, size)
  })
  return packer.finish(timescale)
}

/**
 * Wraps records that are already packed. The length follows from the bytes, 120 of them being 3
 * samples, and a remainder means that the buffer is cut off or of another layout.
 */
export const videoSampleTable = (view: DataView, timescale: number): VideoSampleTable => {
  if (view.byteLength % VIDEO_SAMPLE_BYTES !== 0) {
    throw new Error(
      `Video sample buffer length ${view.byteLength} is not a multiple of ${VIDEO_SAMPLE_BYTES}`,
    )
  }
  return { view, length: view.byteLength / VIDEO_SAMPLE_BYTES, timescale }
}

export const videoFrameIndex = (view: DataView, first: number, length: number): VideoFrameIndex => {
  const entries = view.byteLength / FRAME_INDEX_BYTES
  // At least one frame has to be shown, and the selection must lie within the entries: 10 entries
  // allow first 4 with length 6, but not 7.
  if (!Number.isInteger(entries) || first < 0 || length < 1 || first + length > entries) {
    throw new Error(
      `Invalid video frame index: ${view.byteLength} bytes, frames [${first}, ${first + length})`,
    )
  }
  return { view, first, length }
}

export const audioSampleTable = (
  samples: DataView,
  segments: DataView,
  timescale: number,
): AudioSampleTable => {
  // Both buffers must consist of whole records, since the number of packets is derived from the
  // first and positions in the second are computed from record numbers.
  const areWhole =
    samples.byteLength % AUDIO_SAMPLE_BYTES === 0 && segments.byteLength % AUDIO_SEGMENT_BYTES === 0
  if (!areWhole) {
    throw new Error(
      `Audio sample buffers of ${samples.byteLength} and ${segments.byteLength} bytes are not whole records`,
    )
  }
  return { samples, segments, length: samples.byteLength / AUDIO_SAMPLE_BYTES, timescale }
}

/**
 * Builds an object for one sample on demand, from the positions that the packer wrote; the
 * timescale is added from the table.
 */
export const readVideoSample = (table: VideoSampleTable, sampleNumber: number): VideoSample => {
  checkIndex('Video', sampleNumber, table.length)
  const { view, timescale } = table
  const at = sampleNumber * VIDEO_SAMPLE_BYTES
  return {
    sampleNumber,
    keyframeSampleNumber: view.getUint32(at + 24, true),
    offset: readU64(view, at, 'video sample offset'),
    size: view.getUint32(at + 16, true),
    cts: readU64(view, at + 8, 'video sample cts'),
    duration: view.getUint32(at + 20, true),
    timescale,
    isKeyframe: (view.getUint32(at + 28, true) & KEYFRAME_FLAG) !== 0,
    rank: view.getUint32(at + 32, true),
    readyRank: view.getUint32(at + 36, true),
  }
}

/** The sample shown at this place of the whole presentation order. */
export const sampleNumberAt = (frames: VideoFrameIndex, entry: number): number =>
  frames.view.getUint32(entry * FRAME_INDEX_BYTES, true)

export const readAudioSample = (table: AudioSampleTable, sampleNumber: number): AudioSample => {
  checkIndex('Audio', sampleNumber, table.length)
  const at = sampleNumber * AUDIO_SAMPLE_BYTES
  const firstSegment = table.samples.getUint32(at + 12, true)
  // The segments of a packet are consecutive records. With a first segment of 4, the second piece
  // is record 5, at byte 60. The packet's size is not stored but summed from these pieces.
  const segments = Array.from({ length: table.samples.getUint32(at + 16, true) }, (_, index) => {
    const segmentAt = (firstSegment + index) * AUDIO_SEGMENT_BYTES
    return {
      offset: readU64(table.segments, segmentAt, 'audio segment offset'),
      size: table.segments.getUint32(segmentAt + 8, true),
    }
  })
  return {
    sampleNumber,
    segments,
    size: segments.reduce((sum, { size }) => sum + size, 0),
    cts: readU64(table.samples, at, 'audio sample cts'),
    duration: table.samples.getUint32(at + 8, true),
    timescale: table.timescale,
  }
}

/**
 * Unlike the two readers above, this one has no index check of its own; a number outside the table
 * makes the DataView throw.
 */
export const alphaSampleOf = (
  table: AlphaSampleTable,
  sampleNumber: number,
): ByteSpan | undefined => {
  const at = sampleNumber * ALPHA_SAMPLE_BYTES
  // A size of zero marks a sample without alpha data, so its offset is not read at all.
  const size = table.view.getUint32(at + 8, true)
  return size === 0 ? undefined : { offset: readU64(table.view, at, 'alpha sample offset'), size }
}
