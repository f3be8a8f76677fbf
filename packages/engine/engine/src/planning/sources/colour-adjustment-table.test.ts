/*
 * Checks the table's colours for single adjustments by reading the texel where a given triple of
 * levels is stored.
 */
import type { ColorAdjustments } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { colourAdjustmentTable } from './colour-adjustment-table.ts'

/**
 * With these values the table changes nothing: level 21 of 63 comes out as 85 of 255.
 */
const NEUTRAL = {
  exposure: 0,
  temperature: 0,
  tint: 0,
  contrast: 0,
  saturation: 0,
  blackPoint: 0,
  whitePoint: 1,
}

test.for<[Partial<ColorAdjustments>, number[], number[]]>([
  [{}, [63, 21, 42], [255, 85, 170]],
  [{ exposure: 1 }, [32, 32, 32], [178, 178, 178]],
  [{ saturation: -1 }, [63, 0, 0], [54, 54, 54]],
  [{ saturation: 1 }, [63, 0, 0], [255, 0, 0]],
  [{ contrast: -1 }, [0, 63, 0], [64, 191, 64]],
  [{ contrast: 1 }, [21, 42, 0], [76, 179, 0]],
  [{ blackPoint: 0.2, whitePoint: 0.8 }, [10, 21, 55], [0, 57, 255]],
  [{ temperature: 1 }, [32, 32, 32], [134, 129, 123]],
])('%o turns the levels %j into %j', ([adjustments, [red, green, blue], expected]) => {
  const table = colourAdjustmentTable({ ...NEUTRAL, ...adjustments })
  // Levels 63, 21, 42 lie in tile row 5 and column 2, so at x = 191, y = 341.
  const at = ((Math.floor(blue! / 8) * 64 + green!) * 512 + (blue! % 8) * 64 + red!) * 4
  expect([...table.subarray(at, at + 4)]).toEqual([...expected, 255])
})
