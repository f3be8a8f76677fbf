import { buildAvcDescription, bytesOfSource, parseAvcDescription } from './avc-configuration.ts'
import type { RecordBytes } from './avc-configuration.ts'
import { readSps, withoutEmulationPrevention } from './sps.ts'

/**
 * Some phones reorder frames without saying how far. Software decoders then find out from the first
 * frame that comes too late, and leave it out.
 */

const NO_OTHER_USABILITY = '0'.repeat(8)
/** As a power of two, in quarters of a pixel: more than any level allows. */
const LONGEST_MOTION = 15

const bitsOf = (bytes: Uint8Array): string =>
  Array.from(bytes, (byte) => byte.toString(2).padStart(8, '0')).join('')

const exponentialGolomb = (value: number): string => {
  const binary = (value + 1).toString(2)
  return '0'.repeat(binary.length - 1) + binary
}

const withEmulationPrevention = (bytes: readonly number[]): number[] => {
  const unit: number[] = []
  for (const byte of bytes) {
    if (byte <= 3 && unit.at(-1) === 0 && unit.at(-2) === 0) unit.push(3)
    unit.push(byte)
  }
  return unit
}

const stateInSet = (unit: Uint8Array, depth: number): Uint8Array => {
  const set = readSps(unit)
  if (set.hasStatedHold) return unit
  const buffered = Math.max(set.decoderHold, set.referenceFrames, depth)
  const limits = [0, 0, LONGEST_MOTION, LONGEST_MOTION, depth, buffered]
  const bits = [
    bitsOf(withoutEmulationPrevention(unit)).slice(0, set.end - 1),
    set.hasUsability ? '' : `1${NO_OTHER_USABILITY}`,
    // There are restrictions, though not of motion that points beyond the picture.
    '11',
    ...limits.map(exponentialGolomb),
    '1',
  ].join('')
  const bytes = bits.match(/.{1,8}/g)!.map((byte) => Number.parseInt(byte.padEnd(8, '0'), 2))
  return Uint8Array.from([unit[0]!, ...withEmulationPrevention(bytes)])
}

/** The same decoder configuration record, whose stream now says how far it reorders frames. */
export const stateReorderDepth = (
  description: RecordBytes,
  depth: number,
): Uint8Array<ArrayBuffer> => {
  const configuration = parseAvcDescription(bytesOfSource(description))
  const [set, ...others] = configuration.sequenceSets
  const sequenceSets = set ? [stateInSet(set, depth), ...others] : []
  return buildAvcDescription({ ...configuration, sequenceSets }, false)
}
