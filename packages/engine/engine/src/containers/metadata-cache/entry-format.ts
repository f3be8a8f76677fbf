/*
 * Turns a media index into one binary file and back, all numbers little-endian. Encoding makes one
 * block of numbers and blobs for each track, adds up their lengths, allocates the file once and
 * fills it in order, video before audio. Decoding checks the header, walks the blocks with a
 * bounds check before each read, and rebuilds the tracks from positions in the arrays. Nothing in
 * the file names a field, so the writing and reading halves must change together, along with the
 * version. The stamp at the front can be read or overwritten without touching the rest.
 */
import type {
  AudioMediaIndex,
  AudioTrack,
  MediaIndex,
  VideoMediaIndex,
  VideoTrack,
} from '../media-index.ts'
import {
  ALPHA_SAMPLE_BYTES,
  audioSampleTable,
  videoFrameIndex,
  videoSampleTable,
} from '../sample-tables.ts'

/** A media index as one file: a header, then for each track some numbers and its tables. */

type WithoutSource<Index> = Index extends unknown ? Omit<Index, 'source'> : never
export type IndexContent = WithoutSource<MediaIndex>
export type MetadataEntry = { size: number; content: IndexContent }

/** "VMC1" in the file. */
const MAGIC = 826_494_294
/**
 * Compared for equality only: after a change here, existing files decode to undefined and count as
 * last used at 0.
 */
const VERSION = 9
/**
 * Magic and version take 8 bytes, five 8-byte floats 40, container and block count 8: 56 in all.
 */
const HEADER_BYTES = 56
/**
 * The directory overwrites the eight bytes from here in place, so the field must keep its position
 * and width.
 */
export const LAST_USE_OFFSET = 8
/** What the directory reads of each file. */
export const STAMP_BYTES = 16
/**
 * The description flag follows as a tenth number, which is why block sizes use TRACK_NUMBERS + 1.
 */
const TRACK_NUMBERS = 9
/**
 * Stands for an absent id, since every number slot must be filled.
 */
const NO_ID = -1
/**
 * A file stores the position in this list, so reordering it changes what existing files mean.
 */
const CONTAINERS = ['mp4', 'webm', 'audio'] as const

/**
 * The blobs have fixed places: configuration JSON, description, samples, frames, alpha samples,
 * audio segments, avc3 configuration. A track leaves the places it has no use for empty, so one
 * reader serves both kinds.
 */
type TrackBlock = { numbers: number[]; hasDescription: boolean; blobs: Uint8Array[] }

/**
 * Still costs four bytes in the file, for its length of 0.
 */
const EMPTY = new Uint8Array(0)

/**
 * Makes no copy. For a view it keeps the offset and length, as the buffer behind it may be larger
 * than the part meant.
 */
const bytesOf = (source: AllowSharedBufferSource): Uint8Array =>
  ArrayBuffer.isView(source)
    ? new Uint8Array(source.buffer, source.byteOffset, source.byteLength)
    : new Uint8Array(source)

/**
 * The description is binary and would not survive JSON, so it travels as a blob of its own. An
 * absent and an empty one both give no bytes here; hasDescription tells them apart.
 */
const configurationBlobs = ({
  description,
  ...rest
}: VideoDecoderConfig | AudioDecoderConfig): Uint8Array[] => [
  new TextEncoder().encode(JSON.stringify(rest)),
  description ? bytesOf(description) : EMPTY,
]

/**
 * videoOf takes these numbers apart by position, so both lists must keep the same order.
 */
const videoBlockOf = (video: VideoTrack): TrackBlock => ({
  numbers: [
    video.id ?? NO_ID,
    video.width,
    video.height,
    video.timescale,
    video.offsetTicks,
    video.frames.first,
    video.frames.length,
    video.reorderDepth,
    video.decoderHold,
  ],
  hasDescription: video.decoderConfig.description !== undefined,
  blobs: [
    ...configurationBlobs(video.decoderConfig),
    bytesOf(video.samples.view),
    bytesOf(video.frames.view),
    video.planes.kind === 'alpha' ? bytesOf(video.planes.samples.view) : EMPTY,
    EMPTY,
    video.avc3Configuration ?? EMPTY,
  ],
})

/**
 * The zeros pad the block to nine numbers, and audioOf ignores them. Segments go to place 5, which
 * video leaves empty.
 */
const audioBlockOf = (audio: AudioTrack): TrackBlock => ({
  numbers: [
    audio.id ?? NO_ID,
    audio.sampleRate,
    audio.channels,
    audio.timescale,
    audio.offsetTicks,
    0,
    0,
    0,
    0,
  ],
  hasDescription: audio.decoderConfig.description !== undefined,
  blobs: [
    ...configurationBlobs(audio.decoderConfig),
    bytesOf(audio.samples.samples),
    EMPTY,
    EMPTY,
    bytesOf(audio.samples.segments),
    EMPTY,
  ],
})

/**
 * Must match exactly what writeBlock advances. With seven empty blobs it is 10 * 8 + 7 * 4 = 108
 * bytes.
 */
const blockBytes = ({ blobs }: TrackBlock): number =>
  (TRACK_NUMBERS + 1) * 8 + blobs.reduce((sum, blob) => sum + 4 + blob.length, 0)

/**
 * Returns the offset just past the block, where the next one starts.
 */
const writeBlock = (file: DataView<ArrayBuffer>, start: number, block: TrackBlock): number => {
  let at = start
  for (const number of [...block.numbers, block.hasDescription ? 1 : 0]) {
    file.setFloat64(at, number, true)
    at += 8
  }
  for (const blob of block.blobs) {
    file.setUint32(at, blob.length, true)
    // Offsets count from the start of the buffer, which is right because the encoder's view covers
    // its whole buffer.
    new Uint8Array(file.buffer).set(blob, at + 4)
    at += 4 + blob.length
  }
  return at
}

export const encodeMetadataEntry = (
  size: number,
  index: IndexContent,
  now: number,
): Uint8Array<ArrayBuffer> => {
  const isAudioFile = index.container === 'audio'
  // Decoding tells the blocks apart by order alone: video first, then sound if there is any. An
  // audio file has just the one block.
  const blocks = [
    ...(isAudioFile ? [] : [videoBlockOf(index.video)]),
    ...(index.audio ? [audioBlockOf(index.audio)] : []),
  ]
  const length = blocks.reduce((sum, block) => sum + blockBytes(block), HEADER_BYTES)
  const file = new DataView(new ArrayBuffer(length))
  // An audio index has no media window. The two extra values keep the header the same size and are
  // dropped on decoding.
  const times = isAudioFile
    ? [index.durationTicks, 0, index.durationTicks]
    : [index.durationTicks, index.mediaStartTicks, index.mediaEndTicks]
  file.setUint32(0, MAGIC, true)
  file.setUint32(4, VERSION, true)
  ;[now, size, ...times].forEach((number, place) => {
    // Puts the last use at 8, the size at 16 and the three times at 24, 32 and 40.
    file.setFloat64(LAST_USE_OFFSET + place * 8, number, true)
  })
  file.setUint32(48, CONTAINERS.indexOf(index.container), true)
  file.setUint32(52, blocks.length, true)
  let at = HEADER_BYTES
  for (const block of blocks) at = writeBlock(file, at, block)
  return new Uint8Array(file.buffer)
}

/**
 * Has to equal the number of blobs that videoBlockOf and audioBlockOf list.
 */
const BLOBS = 7

/** Undefined when a blob would reach past the end of the file. */
const readBlock = (
  file: DataView,
  start: number,
): { block: TrackBlock; end: number } | undefined => {
  const blobsAt = start + (TRACK_NUMBERS + 1) * 8
  // Reading a float past the end would throw, while a truncated file should just give undefined.
  if (blobsAt > file.byteLength) return undefined
  const numbers = Array.from({ length: TRACK_NUMBERS + 1 }, (_, place) =>
    file.getFloat64(start + place * 8, true),
  )
  const blobs: Uint8Array[] = []
  let at = blobsAt
  while (blobs.length < BLOBS) {
    if (at + 4 > file.byteLength) return undefined
    const length = file.getUint32(at, true)
    if (at + 4 + length > file.byteLength) return undefined
    // A view into the file's bytes, not a copy, so those bytes must not be changed while the
    // decoded index is in use.
    blobs.push(new Uint8Array(file.buffer, file.byteOffset + at + 4, length))
    at += 4 + length
  }
  // Takes the tenth number off, which leaves the nine of the track.
  const hasDescription = numbers.pop() === 1
  return { block: { numbers, hasDescription, blobs }, end: at }
}

const viewOf = (bytes: Uint8Array): DataView =>
  new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)

/**
 * Throws when the first blob is not valid JSON.
 */
const configurationOf = <Configuration extends { codec: string }>({
  blobs,
  hasDescription,
}: TrackBlock): Configuration => ({
  ...JSON.parse(new TextDecoder().decode(blobs[0])),
  ...(hasDescription && { description: blobs[1] }),
})

/**
 * Leaves the property out instead of setting it to undefined.
 */
const idOf = (id: number | undefined): { id?: number } => (id === NO_ID ? {} : { id })

const videoOf = (block: TrackBlock): VideoTrack => {
  const [id, width, height, timescale, offsetTicks, first, length, reorderDepth, decoderHold] =
    block.numbers as [number, number, number, number, number, number, number, number, number]
  // Skips places 0 and 1, which configurationOf reads, and 5, which is for audio. An empty alpha
  // blob means a colour track, and an empty last one means no avc3 configuration.
  const [, , samples, frames, alpha, , avc3Configuration] = block.blobs.map(viewOf)
  const decoderConfig = configurationOf<VideoDecoderConfig>(block)
  return {
    ...idOf(id),
    codec: decoderConfig.codec,
    width,
    height,
    timescale,
    decoderConfig,
    samples: videoSampleTable(samples!, timescale),
    frames: videoFrameIndex(frames!, first, length),
    offsetTicks,
    reorderDepth,
    decoderHold,
    planes:
      alpha!.byteLength > 0
        ? {
            kind: 'alpha',
            samples: { view: alpha!, length: alpha!.byteLength / ALPHA_SAMPLE_BYTES },
          }
        : { kind: 'colour' },
    ...(avc3Configuration!.byteLength > 0 && { avc3Configuration: bytesOf(avc3Configuration!) }),
  }
}

const audioOf = (block: TrackBlock): AudioTrack => {
  const [id, sampleRate, channels, timescale, offsetTicks] = block.numbers as [
    number,
    number,
    number,
    number,
    number,
  ]
  const decoderConfig = configurationOf<AudioDecoderConfig>(block)
  return {
    ...idOf(id),
    codec: decoderConfig.codec,
    sampleRate,
    channels,
    timescale,
    decoderConfig,
    samples: audioSampleTable(viewOf(block.blobs[2]!), viewOf(block.blobs[5]!), timescale),
    offsetTicks,
  }
}

const readBlocks = (file: DataView): TrackBlock[] | undefined => {
  const blocks: TrackBlock[] = []
  let at = HEADER_BYTES
  // Stops at the stated count or at the end of the file, so a huge count in a damaged header costs
  // nothing.
  while (at < file.byteLength && blocks.length < file.getUint32(52, true)) {
    const read = readBlock(file, at)
    if (!read) return undefined
    blocks.push(read.block)
    at = read.end
  }
  // Both must hold: bytes left over after the last block make the file as invalid as a missing
  // block does.
  const isWhole = at === file.byteLength && blocks.length === file.getUint32(52, true)
  return isWhole && blocks.length > 0 ? blocks : undefined
}

/**
 * The length is tested first because the reads after it would throw on a shorter view. The 16
 * bytes of a stamp are enough, so it serves whole files and their starts alike.
 */
const isOwnEntry = (file: DataView): boolean =>
  file.byteLength >= STAMP_BYTES &&
  file.getUint32(0, true) === MAGIC &&
  file.getUint32(4, true) === VERSION

/** When the entry was used last; 0 for files of other versions, which are thus evicted first. */
export const lastUseOf = (start: Uint8Array): number =>
  isOwnEntry(viewOf(start)) ? viewOf(start).getFloat64(LAST_USE_OFFSET, true) : 0

/** Undefined for anything that is not one whole entry; tables that contradict themselves throw. */
export const decodeMetadataEntry = (bytes: Uint8Array): MetadataEntry | undefined => {
  const file = viewOf(bytes)
  if (file.byteLength < HEADER_BYTES || !isOwnEntry(file)) return undefined
  // A number outside the list gives undefined, which is rejected below.
  const container = CONTAINERS[file.getUint32(48, true)]
  const blocks = readBlocks(file)
  const [first, second] = blocks ?? []
  if (!container || !first) return undefined
  const [size, durationTicks, mediaStartTicks, mediaEndTicks] = [16, 24, 32, 40].map((at) =>
    file.getFloat64(at, true),
  ) as [number, number, number, number]
  if (container === 'audio') {
    const content: Omit<AudioMediaIndex, 'source'> = {
      container,
      durationTicks,
      audio: audioOf(first),
    }
    return { size, content }
  }
  const content: Omit<VideoMediaIndex, 'source'> = {
    container,
    durationTicks,
    mediaStartTicks,
    mediaEndTicks,
    video: videoOf(first),
    ...(second && { audio: audioOf(second) }),
  }
  return { size, content }
}
