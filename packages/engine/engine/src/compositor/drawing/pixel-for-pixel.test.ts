/*
 * Checks when a quad maps source pixels one to one onto the output: equal size, whole-pixel edges,
 * and no turn or skew. Mirroring is allowed.
 */
import { expect, test } from 'vitest'

import { isPixelForPixel } from './pixel-for-pixel.ts'
import type { DrawQuadOptions } from './quad-options.ts'

/**
 * The centre is 30, 20, so the left and top edges both fall on pixel 10.
 */
const BOX = { x: 30, y: 20, width: 40, height: 20 }
const HALF = { x: 0.5, y: 0.5, width: 0.5, height: 0.5 }
const HALF_BOX = { ...BOX, width: 20, height: 10 }

// A window starting at 0.01 of 40 pixels begins at 0.4, inside a pixel.
test.each<[string, DrawQuadOptions, boolean]>([
  ['in its own size', BOX, true],
  ['mirrored', { ...BOX, reflectX: true, flipY: true }, true],
  ['in its own size, in units', { units: 2, x: 15, y: 10, width: 20, height: 10 }, true],
  ['a part of it', { ...HALF_BOX, sourceWindow: HALF }, true],
  ['a part that begins inside a pixel', { ...HALF_BOX, sourceWindow: { ...HALF, x: 0.01 } }, false],
  ['half a pixel off', { ...BOX, y: 20.5 }, false],
  ['larger', { ...BOX, width: 42 }, false],
  ['as large as the output', {}, false],
  ['turned', { ...BOX, rotation: 1 }, false],
  ['skewed', { ...BOX, skewY: 1 }, false],
])('a picture is drawn %s', (_, options, isExact) => {
  const source = { width: 40, height: 20 }
  expect(isPixelForPixel(source, { width: 160, height: 90 }, options)).toBe(isExact)
})
