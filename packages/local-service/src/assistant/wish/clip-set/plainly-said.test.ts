/*
 * Checks when a message is clear enough for clips to go without a plan first. Each row gives a
 * message, the clips that would be left and whether the words say exactly that. "Drop the goat
 * one" is plain if the ring, the roof and the van remain, but not if the van is what went. "Keep
 * the van one" isn't plain either, as without "only" it sends no others away.
 */
import { expect, test } from 'vitest'

import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { isPlainlySaid } from './plainly-said.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)

/** The clips are those about the ring, the roof, the goat and the van. */
test.each([
  ['drop the goat one', ['ring', 'roof', 'van'], true],
  ['Okay, please take the last two out, thanks!', ['ring', 'roof'], true],
  ['the goat and the van can go', ['ring', 'roof'], true],
  ['delete 2, 3 and 4', ['ring'], true],
  ['keep 1 and 3, the rest can go', ['ring', 'goat'], true],
  ["i'll take two and four, rest can go", ['roof', 'van'], true],
  ['only keep the van one', ['van'], true],
  ['all of them can go', [], true],
  ['bin “The roof nearly finished us.”', ['ring', 'goat', 'van'], true],
  // Whatever it was read as, nobody has said that.
  ['drop the goat one', ['ring', 'roof', 'goat'], false],
  ['keep the van one', ['van'], false],
  ['switch 1 and 4', ['roof', 'goat'], false],
  ['take the second part out of the goat one', ['ring', 'roof', 'van'], false],
  ['lose the last sentence', ['ring', 'roof', 'goat'], false],
  ['the goat one still has the laundry in it, take that out', ['ring', 'roof', 'van'], false],
  [
    'too long, could you cut the snow, or no, take out the last one',
    ['ring', 'roof', 'goat'],
    false,
  ],
  ['drop the wedding one, and the van one first', ['roof', 'goat', 'van'], false],
])('after %j, that only %j are left is plain: %j', (text, left, isPlain) => {
  // The first `made` only supplies offered options, the second the clips that the message is read
  // against.
  expect(isPlainlySaid(made, made, left, text, facts)).toBe(isPlain)
})
