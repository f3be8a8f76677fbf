/*
 * Checks when withItemsApart turns numbered orders into sentences, and when it hands the message
 * back as it came.
 */
import { expect, test } from 'vitest'

import { withItemsApart } from './items-apart.ts'

// "1) square 2) wide" stays because neither item has a word like "one" or "clip", so its numbers
// may name clips.
test.each([
  [
    'no! i want 1) cheese one in square 2) a new clip from the night shift',
    'no! i want cheese one in square. a new clip from the night shift',
  ],
  ['1. the ring one wide, 2. one more', 'the ring one wide. one more'],
  ['1) square 2) wide', '1) square 2) wide'],
  ['clip 1 and the 2) one', 'clip 1 and the 2) one'],
])('%j orders %j', (text, told) => {
  expect(withItemsApart(text)).toBe(told)
})

// With the flag for a first message, a plain list stays, and one joined item is enough to split it
// all.
test.each([
  ['1. the flood, 2. the goat', '1. the flood, 2. the goat'],
  [
    '3 clips: 1. the flood, 2. the goat and the bell in one video',
    '3 clips: the flood. the goat and the bell in one video',
  ],
])('a first message that counts %j orders %j', (text, told) => {
  expect(withItemsApart(text, true)).toBe(told)
})
