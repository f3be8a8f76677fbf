/*
 * Builds small GIFs byte by byte and checks when their frames end, default delays and a stray
 * block included.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { gifFrameEnds } from './gif-frame-ends.ts'

const HEADER = [...'GIF89a'].map((letter) => letter.charCodeAt(0))
/** A screen with a colour table of two colours. */
const SCREEN = [1, 0, 1, 0, 0x80, 0, 0, ...Array.from({ length: 6 }, () => 0)]
/**
 * Its text holds the bytes that start an image and end the file, which must be skipped, not read
 * as blocks.
 */
const COMMENT = [0x21, 0xfe, 2, 0x2c, 0x3b, 0]
const TRAILER = 0x3b

const delay = (hundredths: number): number[] => [0x21, 0xf9, 4, 0, hundredths, 0, 0, 0]
/** An image with a colour table of its own. */
const IMAGE = [0x2c, 0, 0, 0, 0, 1, 0, 1, 0, 0x80, 0, 0, 0, 0, 0, 0, 2, 2, 0x44, 1, 0]

const milliseconds = (ticks: number): number => (ticks * 1000) / TICKS_PER_SECOND

test('frames last as long as the file says, or a tenth of a second', () => {
  const frames = [...delay(10), ...IMAGE, ...COMMENT, ...delay(20), ...IMAGE, ...delay(0), ...IMAGE]
  const bytes = Uint8Array.from([...HEADER, ...SCREEN, ...frames, TRAILER])
  // Delays of 100, 200 and, for 0, the default 100 end at 100, 300 and 400; the fourth frame is
  // not in the file and gets the default too.
  expect(gifFrameEnds(bytes, 4).map(milliseconds)).toEqual([100, 300, 400, 500])
  const broken = Uint8Array.from([...HEADER, ...SCREEN, ...IMAGE, 0x11])
  expect(() => gifFrameEnds(broken, 1)).toThrow('Invalid GIF block')
})
