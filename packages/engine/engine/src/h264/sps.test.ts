/*
 * Builds parameter sets from lists of fields and checks the number of held frames that is read
 * from them, then the errors for sets that cannot be read. The fields must stand in the order in
 * which readSps reads them, since nothing in the bits names them.
 */
import { expect, test } from 'vitest'

import { decoderHoldFromSps, parseH264Sps } from './sps.ts'

/** Writes a parameter set bit by bit: numbers as Exp-Golomb codes, texts as plain bits. */
const spsOf = (
  profile: number,
  constraints: number,
  level: number,
  fields: (number | string)[],
) => {
  const code = (value: number): string => {
    const binary = (value + 1).toString(2)
    return '0'.repeat(binary.length - 1) + binary
  }
  const bits = fields.map((field) => (typeof field === 'string' ? field : code(field))).join('')
  // A set ends with a 1 and then zeros up to a whole byte.
  const padded = `${bits}1`.padEnd(Math.ceil((bits.length + 1) / 8) * 8, '0')
  const body = padded.match(/.{8}/g)!.map((byte) => Number.parseInt(byte, 2))
  return Uint8Array.from([0x67, profile, constraints, level, ...body])
}

/**
 * Sizes are stored less one: 79 and 44 mean 80 by 45 macroblocks, or 3600 a frame. Level 3.1 has
 * room for 18000, hence 5 frames.
 */
const HD = [0, 0, 0, 0, 1, '0', 79, 44, '1', '1', '0']
/**
 * The last number but one is the reorder depth, which the case with billions replaces.
 */
const RESTRICTED = ['1', '0', '0', '0', '0', '0', '0', '0', '0', '1', '1', 0, 0, 0, 0, 0, 0]

test.each([
  ['720p at level 3.1 by the size of its buffer', spsOf(66, 0, 31, [...HD, '0']), 5],
  ['a stream that says it reorders nothing', spsOf(66, 0, 31, [...HD, ...RESTRICTED]), 0],
  [
    'a stream that says it reorders billions by the most reference frames',
    spsOf(66, 0, 31, [...HD, ...RESTRICTED.slice(0, -2), 4_000_000_000, 0]),
    16,
  ],
  ['an intra profile', spsOf(100, 16, 31, [0, 1, 0, 0, '0', '0', ...HD.slice(1), '0']), 0],
  [
    'small pictures by the most reference frames',
    spsOf(66, 0, 40, [0, 0, 0, 0, 1, '0', 1, 1, '1', '1', '0', '0']),
    16,
  ],
  [
    'level 1b as its own level',
    spsOf(66, 16, 11, [0, 0, 0, 0, 1, '0', 10, 8, '1', '1', '0', '0']),
    4,
  ],
])('%s', (_, unit, frames) => {
  expect(parseH264Sps(unit)).toBe(frames)
})

test('an unreadable set says so', () => {
  // The level matters here because this set states no reorder depth, so the table of levels has to
  // be consulted.
  const broken = spsOf(66, 0, 99, [...HD, '0'])
  expect(() => decoderHoldFromSps({ codec: 'avc3' }, [broken])).toThrow(
    "The H.264 stream's SPS cannot be read for its decoder's hold-back: level_idc 99 is not an H.264 level",
  )
  expect(() => decoderHoldFromSps({ codec: 'avc3' }, [])).toThrow('no SPS reaches the decoder')
  expect(decoderHoldFromSps({ codec: 'vp8' })).toBe(0)
})
