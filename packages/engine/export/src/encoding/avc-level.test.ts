/*
 * Checks which AVC level is chosen for a size and frame rate, and which input is refused.
 */
import { expect, test } from 'vitest'

import { avcCodecForExport, exportBitrate } from './avc-level.ts'

const codecOf = (width: number, height: number, rate: number): string =>
  avcCodecForExport(width, height, rate, exportBitrate(width, height, rate))

// The last two rows lie on either side of a limit: 4096 is 256 macroblocks, exactly the root of
// 8192 * 8, and 4112 is 257.
test.for([
  [1280, 720, 30, 'avc1.42001f'],
  [1080, 1920, 30, 'avc1.420028'],
  [1080, 1920, 60, 'avc1.42002a'],
  [3840, 2160, 30, 'avc1.420033'],
  [16, 4096, 30, 'avc1.420028'],
  [16, 4112, 30, 'avc1.42002a'],
] as const)('%i x %i at %i frames a second is %s', ([width, height, rate, codec]) => {
  expect(codecOf(width, height, rate)).toBe(codec)
})

test('what no level holds is refused', () => {
  expect(() => codecOf(7680, 4320, 30)).toThrow('exceeds supported AVC level 5.2 limits')
  expect(() => codecOf(0, 720, 30)).toThrow('Invalid AVC encoder geometry/rate')
})
