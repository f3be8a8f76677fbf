/*
 * Checks that a counted group of single clips is called by its numbers only where the count fits
 * and nothing more is told of them.
 */
import { expect, test } from 'vitest'

import { withSinglesNumbered } from './singles-counted.ts'

/** The last one was put together of the second and the fourth. */
const CLIPS = {
  titles: ['The goat', 'The wedding', 'The oven', 'The ferry', 'joined'],
  together: [4],
  within: [1, 3],
}

// Two clips are within the joined one, so “4 singles” fits none, while “both” counts as two. Where
// undefined is expected, the text itself is.
test.each([
  ['the two single ones can go now. And one more', 'clips 2 and 4 can go now. And one more'],
  ['drop both originals', 'drop clips 2 and 4'],
  ['the 4 singles can go', undefined],
  ['the three single ones can go', undefined],
  ['the two single ferry clips can go', undefined],
  ['the two singles about the goat can go', undefined],
])('of clips of which one was put together, %j means %j', (text, told = text) => {
  expect(withSinglesNumbered(text, CLIPS)).toBe(told)
})
