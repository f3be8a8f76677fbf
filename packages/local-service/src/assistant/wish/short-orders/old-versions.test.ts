/*
 * Checks that dropping the old versions is left out of an order for a new shape, along with "too"
 * or "as well".
 */
import { expect, test } from 'vitest'

import { withOldVersionsLeft } from './old-versions.ts'

// The old ones must end the text: "shorter, 15 sec" behind them keeps everything as written.
test.each([
  ['all goat clips 9:16 too, without the old ones', 'all goat clips 9:16'],
  ['all goat clips 9:16 too, without the old ones. shorter, 15 sec', undefined],
  ['make them upright as well and delete the old versions', 'make them upright'],
  ['delete the old ones', 'delete the old ones'],
  ['the van wide, and drop the old ones about the goat', undefined],
])('%j means %j', (text, meant = text) => {
  expect(withOldVersionsLeft(text)).toBe(meant)
})
