/** The decoder configuration record of H.264 and the units of its streams. */

export type AvcConfiguration = {
  configurationVersion: number
  profile: number
  profileCompatibility: number
  level: number
  /** Bytes of the length before each unit of a sample. */
  lengthSize: number
  sequenceSets: Uint8Array[]
  pictureSets: Uint8Array[]
}

export type RecordBytes = ArrayBufferLike | ArrayBufferView

/** The bytes of a record as decoder configurations carry it. */
export const bytesOfSource = (source: RecordBytes): Uint8Array =>
  ArrayBuffer.isView(source)
    ? new Uint8Array(source.buffer, source.byteOffset, source.byteLength)
    : new Uint8Array(source)

/**
 * The sequence sets start here, after five fixed bytes and the byte that holds their count.
 */
const HEADER_BYTES = 6
const LONGEST_SET = 65_535

const readSets = (
  bytes: Uint8Array,
  start: number,
  count: number,
): { sets: Uint8Array[]; end: number } => {
  const sets: Uint8Array[] = []
  let at = start
  for (let index = 0; index < count; index += 1) {
    // A length field cut off by the end of the record counts as 0, so the check below refuses it
    // along with a set that is really empty.
    const length = at + 2 > bytes.length ? 0 : (bytes[at]! << 8) | bytes[at + 1]!
    const end = at + 2 + length
    if (length === 0 || end > bytes.length) {
      throw new Error('avcC parameter set runs past the record')
    }
    // A view into the record, not a copy: later writes to the record's bytes show in the set.
    sets.push(bytes.subarray(at + 2, end))
    at = end
  }
  return { sets, end: at }
}

export const parseAvcDescription = (bytes: Uint8Array): AvcConfiguration => {
  if (bytes[0] !== 1) throw new Error(`avcC version ${bytes[0]}, not 1`)
  // The count is in the low five bits, so 0xe1 means one set. In a record too short to have this
  // byte the count is 0, and the missing picture count then raises the error.
  const sequence = readSets(bytes, HEADER_BYTES, (bytes[5] ?? 0) & 31)
  const pictureCount = bytes[sequence.end]
  if (pictureCount === undefined) throw new Error('avcC ends before its PPS count')
  // Bytes 1 to 4 are present here, because a picture count was found at index 6 or later.
  return {
    configurationVersion: 1,
    profile: bytes[1]!,
    profileCompatibility: bytes[2]!,
    level: bytes[3]!,
    lengthSize: (bytes[4]! & 3) + 1,
    sequenceSets: sequence.sets,
    pictureSets: readSets(bytes, sequence.end + 1, pictureCount).sets,
  }
}

const withLengths = (sets: readonly Uint8Array[]): number[] =>
  sets.flatMap((set) => {
    if (set.length > LONGEST_SET) {
      throw new Error('NAL unit is too large for AVC decoder description')
    }
    // The length goes first in two bytes, high byte first: 300 becomes 1, 44.
    return [set.length >> 8, set.length & 0xff, ...set]
  })

/** The record without the extension fields that some writers append and some decoders refuse. */
export const buildAvcDescription = (
  configuration: AvcConfiguration | undefined,
  hasSetsInStream: boolean,
): Uint8Array<ArrayBuffer> => {
  if (!configuration) throw new Error('Expected avcC decoder configuration')
  const { sequenceSets, pictureSets } = configuration
  // Sets may be absent from the record only when the stream carries them itself.
  if (!hasSetsInStream && sequenceSets.length === 0) {
    throw new Error('Expected at least one H.264 SPS')
  }
  if (!hasSetsInStream && pictureSets.length === 0) {
    throw new Error('Expected at least one H.264 PPS')
  }
  // Reserved bits are written as ones around the small fields: a length size of 4 gives 0xff, and
  // one sequence set gives 0xe1.
  return Uint8Array.from([
    configuration.configurationVersion,
    configuration.profile,
    configuration.profileCompatibility,
    configuration.level,
    0xfc | (configuration.lengthSize - 1),
    0xe0 | sequenceSets.length,
    ...withLengths(sequenceSets),
    pictureSets.length,
    ...withLengths(pictureSets),
  ])
}

export const splitNalUnits = (sample: Uint8Array, lengthSize: number): Uint8Array[] => {
  const units: Uint8Array[] = []
  let at = 0
  while (at < sample.length) {
    let length = 0
    for (let index = 0; index < lengthSize; index += 1) {
      // Multiplying instead of shifting keeps a four-byte length positive when its top bit is set.
      // Bytes past the end read as 0, and the check below still throws, since the start then lies
      // beyond the sample.
      length = length * 256 + (sample[at + index] ?? 0)
    }
    const start = at + lengthSize
    if (start + length > sample.length) throw new Error('H.264 NAL unit runs past its sample')
    // Units of length 0 are passed over without an error.
    if (length > 0) units.push(sample.subarray(start, start + length))
    at = start + length
  }
  return units
}

export const nalUnitsOfSample = (
  avcDescription: Uint8Array,
  sample: Uint8Array,
  withParameterSets: boolean,
): Uint8Array[] => {
  const { lengthSize, sequenceSets, pictureSets } = parseAvcDescription(avcDescription)
  const units = splitNalUnits(sample, lengthSize)
  // The sets go first, because a decoder needs them before the pictures that refer to them.
  return withParameterSets ? [...sequenceSets, ...pictureSets, ...units] : units
}
