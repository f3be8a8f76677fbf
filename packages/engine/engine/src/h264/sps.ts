/*
 * Finds how many frames an H.264 decoder may hold back before it outputs them. decoderHoldFromSps
 * picks a parameter set from the stream's units or from the configuration record, and readSps
 * walks through it bit by bit. The format has no offsets, so each field must be read in order,
 * even where its value is dropped; one misread flag shifts all that follows. A stated reorder
 * depth wins; otherwise the hold follows from the level's buffer and the picture size.
 */
import { bytesOfSource, parseAvcDescription } from './avc-configuration.ts'
import type { RecordBytes } from './avc-configuration.ts'

/** How many frames an H.264 decoder may keep back, read from the stream's parameter set. */

class H264SpsError extends Error {
  override readonly name = 'H264SpsError'
}

const SPS_TYPE = 7

const PROFILES_WITH_CHROMA = new Set([100, 110, 122, 244, 44, 83, 86, 118, 128, 138, 139, 134, 135])
const INTRA_PROFILES = new Set([44, 86, 100, 110, 122, 244])

/** Macroblocks that fit the decoded picture buffer, by `level_idc`. */
const MOST_BUFFERED_MACROBLOCKS: Record<number, number> = {
  9: 396,
  10: 396,
  11: 900,
  12: 2376,
  13: 2376,
  20: 2376,
  21: 4752,
  22: 8100,
  30: 8100,
  31: 18_000,
  32: 20_480,
  40: 32_768,
  41: 32_768,
  42: 34_816,
  50: 110_400,
  51: 184_320,
  52: 184_320,
  60: 696_320,
  61: 696_320,
  62: 696_320,
}
/**
 * A key of its own in the table, since level 1b can share `level_idc` 11 with level 1.1 and differ
 * from it by a constraint flag.
 */
const LEVEL_1B = 9
const MOST_REFERENCE_FRAMES = 16

/** What follows the unit's header. Encoders put a 3 after two zeros, so that no start code occurs. */
export const withoutEmulationPrevention = (unit: Uint8Array): Uint8Array => {
  const bytes: number[] = []
  let zeros = 0
  for (const byte of unit.subarray(1)) {
    // Drops the inserted byte and starts the count afresh: 0 0 3 1 becomes 0 0 1. Left in, it
    // would shift the fields after it by eight bits.
    if (byte === 3 && zeros >= 2) {
      zeros = 0
      continue
    }
    zeros = byte === 0 ? zeros + 1 : 0
    bytes.push(byte)
  }
  return Uint8Array.from(bytes)
}

type BitReader = {
  /** Bits read so far. */
  readonly position: number
  bits(count: number): number
  flag(): boolean
  unsigned(): number
  signed(): number
}

const createBitReader = (bytes: Uint8Array): BitReader => {
  let position = 0
  const bit = (): number => {
    const byte = bytes[position >> 3]
    if (byte === undefined) throw new Error('SPS ends early')
    // Bits come from the highest of each byte to the lowest.
    const value = (byte >> (7 - (position & 7))) & 1
    position += 1
    return value
  }
  const bits = (count: number): number => {
    let value = 0
    // Multiplying instead of shifting keeps values of 32 bits positive.
    for (let index = 0; index < count; index += 1) value = value * 2 + bit()
    return value
  }
  const unsigned = (): number => {
    let zeros = 0
    // The number of leading zeros tells how many bits follow the first 1. For 00101 there are two
    // zeros and then 01, which gives 4 - 1 + 1 = 4. The limit stops a run of zeros in damaged
    // data.
    while (bit() === 0) {
      zeros += 1
      if (zeros > 31) throw new Error('Invalid Exp-Golomb code')
    }
    return 2 ** zeros - 1 + bits(zeros)
  }
  return {
    get position() {
      return position
    },
    bits,
    flag: () => bit() === 1,
    unsigned,
    signed: () => {
      const code = unsigned()
      // Odd codes are positive and even ones negative: 1, 2, 3, 4 stand for 1, -1, 2, -2.
      return code % 2 === 1 ? (code + 1) / 2 : -code / 2
    },
  }
}

const skipScalingList = (read: BitReader, size: number): void => {
  let last = 8
  let next = 8
  for (let index = 0; index < size; index += 1) {
    // Once next becomes 0 the list holds no more differences, and the remaining entries take no
    // bits. Reading on would eat into the fields behind the list.
    if (next !== 0) next = (last + read.signed() + 256) % 256
    if (next !== 0) last = next
  }
}

const skipChroma = (read: BitReader): void => {
  const format = read.unsigned()
  if (format === 3) read.flag()
  read.unsigned()
  read.unsigned()
  read.flag()
  if (!read.flag()) return
  // Full chroma resolution, format 3, has four more lists. The first six are of 4 by 4 entries and
  // the others of 8 by 8.
  for (let list = 0; list < (format === 3 ? 12 : 8); list += 1) {
    if (read.flag()) skipScalingList(read, list < 6 ? 16 : 64)
  }
}

const skipPictureOrder = (read: BitReader): void => {
  const type = read.unsigned()
  if (type === 0) read.unsigned()
  if (type !== 1) return
  read.flag()
  read.signed()
  read.signed()
  // A damaged count does not loop for long, since the reader throws at the end of the bytes.
  const offsets = read.unsigned()
  for (let index = 0; index < offsets; index += 1) read.signed()
}

const skipHypotheticalDecoder = (read: BitReader): void => {
  const entries = read.unsigned() + 1
  read.bits(8)
  for (let index = 0; index < entries; index += 1) {
    read.unsigned()
    read.unsigned()
    read.flag()
  }
  read.bits(20)
}

const skipVideoSignal = (read: BitReader): void => {
  read.bits(4)
  if (read.flag()) read.bits(24)
}

/** `max_num_reorder_frames`, where the usability information restricts the stream. */
const readReorderFrames = (read: BitReader): number | undefined => {
  const EXTENDED_ASPECT = 255
  if (read.flag() && read.bits(8) === EXTENDED_ASPECT) read.bits(32)
  if (read.flag()) read.flag()
  if (read.flag()) skipVideoSignal(read)
  if (read.flag()) {
    read.unsigned()
    read.unsigned()
  }
  // The value is dropped and just the position counts, so it does no harm that a number cannot
  // hold 65 bits exactly.
  if (read.flag()) read.bits(65)
  const hasNalDecoder = read.flag()
  if (hasNalDecoder) skipHypotheticalDecoder(read)
  const hasVclDecoder = read.flag()
  if (hasVclDecoder) skipHypotheticalDecoder(read)
  // This flag is present when at least one of the two decoder descriptions is.
  if (hasNalDecoder || hasVclDecoder) read.flag()
  read.flag()
  // When unset, this is the last bit read, which is why `end - 1` is the place where a writer can
  // put a set flag and the restrictions instead.
  if (!read.flag()) return undefined
  read.flag()
  // Four numbers precede the reorder depth.
  for (let skipped = 0; skipped < 4; skipped += 1) read.unsigned()
  return read.unsigned()
}

const bufferedMacroblocksOf = (level: number, isLevel1b: boolean): number => {
  const macroblocks = MOST_BUFFERED_MACROBLOCKS[isLevel1b ? LEVEL_1B : level]
  if (macroblocks === undefined) throw new Error(`level_idc ${level} is not an H.264 level`)
  return macroblocks
}

export type SequenceParameters = {
  /** The frames that the decoder may keep back. */
  decoderHold: number
  /** Whether the set itself says how many those are. */
  hasStatedHold: boolean
  referenceFrames: number
  hasUsability: boolean
  /** Bits read; without a stated hold the last one is an unset flag, after which nothing is said. */
  end: number
}

export const readSps = (unit: Uint8Array): SequenceParameters => {
  const read = createBitReader(withoutEmulationPrevention(unit))
  const profile = read.bits(8)
  const hasConstraint3 = (read.bits(8) & 16) !== 0
  const level = read.bits(8)
  read.unsigned()
  if (PROFILES_WITH_CHROMA.has(profile)) skipChroma(read)
  read.unsigned()
  skipPictureOrder(read)
  const referenceFrames = read.unsigned()
  read.flag()
  const widthInMacroblocks = read.unsigned() + 1
  const heightInMapUnits = read.unsigned() + 1
  const hasFramesOnly = read.flag()
  // An extra flag follows only when the stream may hold fields.
  if (!hasFramesOnly) read.flag()
  read.flag()
  if (read.flag()) for (let side = 0; side < 4; side += 1) read.unsigned()
  const hasUsability = read.flag()
  const reorderFrames = hasUsability ? readReorderFrames(read) : undefined
  // Called only when no depth is stated, so an unknown level does not matter to a set that states
  // one.
  const holdOfStream = (): number => {
    // Intra pictures refer to no others, so there is nothing to reorder.
    if (hasConstraint3 && INTRA_PROFILES.has(profile)) return 0
    // Without the frames-only flag a map unit covers two rows of macroblocks, so the height
    // doubles.
    const frame = widthInMacroblocks * heightInMapUnits * (hasFramesOnly ? 1 : 2)
    return Math.floor(bufferedMacroblocksOf(level, level === 11 && hasConstraint3) / frame)
  }
  return {
    // A damaged set may name billions, and as many samples would be read for a single frame.
    decoderHold: Math.min(MOST_REFERENCE_FRAMES, reorderFrames ?? holdOfStream()),
    hasStatedHold: reorderFrames !== undefined,
    referenceFrames,
    hasUsability,
    end: read.position,
  }
}

/** The frames that the decoder may keep back for a stream with this parameter set. */
export const parseH264Sps = (unit: Uint8Array): number => readSps(unit).decoderHold

/**
 * The type is in the low five bits of the header: 0x67 gives 7.
 */
const isSps = (unit: Uint8Array): boolean => ((unit[0] ?? 0) & 31) === SPS_TYPE

type ConfigurationFacts = { codec: string; description?: RecordBytes }

const findSps = (
  { description }: ConfigurationFacts,
  units: readonly Uint8Array[] | undefined,
): Uint8Array => {
  // Given units replace the configuration entirely, even when none of them is a parameter set. The
  // last set among them is taken, but the first one of a record.
  const unit = units
    ? units.findLast(isSps)
    : description && parseAvcDescription(bytesOfSource(description)).sequenceSets[0]
  if (unit) return unit
  throw new Error(
    units ? 'no SPS reaches the decoder by its first keyframe' : 'the stream has no avcC SPS',
  )
}

/** Without units of the stream, the parameter sets of the configuration count. */
export const decoderHoldFromSps = (
  configuration: ConfigurationFacts,
  units?: readonly Uint8Array[],
): number => {
  // Other codecs are not examined and count as holding nothing.
  if (!configuration.codec.startsWith('avc')) return 0
  try {
    return parseH264Sps(findSps(configuration, units))
  } catch (error) {
    const reason = error instanceof Error ? error.message : String(error)
    throw new H264SpsError(
      `The H.264 stream's SPS cannot be read for its decoder's hold-back: ${reason}`,
      { cause: error },
    )
  }
}
