/*
 * Checks which words of a message are left once a wish for an order within one clip is taken out.
 * An empty string means that nothing else was said, while undefined means that no such order was
 * found, so callers must tell the two apart.
 */
import { expect, test } from 'vitest'

import { besideOrderWithin } from './order-within.ts'

// What is left gets a closing full stop, and its "it" becomes the clip named in the removed part:
// "make it square" turns into "make the socks clip square."
test.each([
  ['start with the ending', ''],
  ['socks: the ending first, then how she knitted', ''],
  [
    'In the socks clip the sentence with the 212 pairs first, and only then how she waited and knitted. Is that possible?',
    '',
  ],
  ['can the socks clip start with the 212 pairs, then the rest?', ''],
  [
    "The socks should be upright and I'd love the ending first: the 212 pairs at the beginning. And one more about the man.",
    'The socks should be upright. And one more about the man.',
  ],
  ['open the socks clip with the punchline, and make it square', 'and make the socks clip square.'],
  ['the punchline up front in the second one and the third one wide', 'and the third one wide.'],
])('“%s” wants another order within a clip', (message, left) => {
  expect(besideOrderWithin(message, false)).toBe(left)
})

// "Add" makes the roof line something to bring in, and "about the ending" tells what a clip is
// about.
test.each([
  'start with the goat, then the rest',
  'add the line about the roof at the beginning',
  'the clip about the ending of the war first',
  'the last sentence can go and the dog one first',
  'it should start with the sentence where she waits',
  'drop the last line, and put the goat first',
])('“%s” does not', (message) => {
  expect(besideOrderWithin(message, false)).toBeUndefined()
})

// With `true`, the pattern for "in the long one … first, then" isn't tried, as the goat may be a
// whole clip there.
test('what several clips in one show stands in any order', () => {
  const message = 'in the long one the goat first, then the rest'
  expect([false, true].map((isOfJoined) => besideOrderWithin(message, isOfJoined))).toEqual([
    '',
    undefined,
  ])
})
