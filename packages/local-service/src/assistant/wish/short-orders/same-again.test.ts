/*
 * Checks that "the same again" with a shape becomes an order for the clips made last, or for all
 * of them where none counts as newest. Everything around these words must survive.
 */
import { expect, test } from 'vitest'

import { presentOf } from '../clips-spoken-of/present.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withSameAgainTold } from './same-again.ts'

const { made, facts } = finishedClips(BAKERS)

// "Same for the wide one" does tell a shape, but "one" points at a clip that is there, so it
// stays. "Same format" is never matched, as only words like "again" or "for" may follow "same".
test.each([
  [
    'nice! same again but square for the feed, and one more with gustav',
    'nice! all of them also square for the feed, and one more with gustav',
  ],
  ['do the same again for youtube', 'all of them also for youtube'],
  ['one more, and the same two in 9:16 please', 'one more, and all of them also in 9:16 please'],
  ['the same for our homepage, wide', 'all of them also for our homepage, wide'],
  ['same for the wide one', undefined],
  ['same format for both, wide', undefined],
  // These tell no shape, or speak of something else.
  ['same again but shorter', undefined],
  ['make the last one the same length, and square', undefined],
])('%j wants the clips that were made last in a further shape', (text, told = text) => {
  expect(withSameAgainTold(text, presentOf(made, facts))).toBe(told)
})

test('of clips that were made one after the other, the last ones are meant', () => {
  // Places count from 0 and spoken numbers from 1, so the roof clip at place 1 is told as "clip
  // 2".
  const clips = presentOf({ ...made, newest: ['roof'] }, facts)
  expect(withSameAgainTold('same again but wide', clips)).toBe('clip 2 also wide')
})
