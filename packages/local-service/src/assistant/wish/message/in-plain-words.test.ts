/*
 * Runs inPlainWords on short messages against one shared set of finished clips and compares the
 * whole rewritten text. Many rows that get reworded stand beside a close lookalike that has to
 * come back untouched, so a pattern widened for one phrase shows up as a change in the other.
 */
import { expect, test } from 'vitest'

import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { inPlainWords } from './in-plain-words.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)

// A closing ", done" is dropped, but "the van is done" stays because that turn needs the comma.
// "While" turns into "and" only before a clip with a verb such as "stays", so "while the band
// plays" is left alone.
test.each([
  ['Goat: perfect. Ring: too long. Van: out.', 'Goat is perfect. Ring is too long. Van: out.'],
  ['square goat, wide van, done', 'square goat, wide van'],
  ['no goat, but the ring please', 'the goat can go. the ring please'],
  ['no goat and no van', 'the goat can go and the van can go. '],
  ['no goat. the ring instead', 'no goat. the ring instead'],
  ['no music, but the van shorter', 'no music, but the van shorter'],
  ['no more about the goat', 'no more about the goat'],
  ['the van is done', 'the van is done'],
  ['the goat square, while the van stays wide', 'the goat square, and the van stays wide'],
  ['the ring back, while the van stays upright', 'the ring back, and the van stays as it is'],
  ['2: last sentence in, first out', '2: last sentence in, first sentence out'],
  ['1 and 3 other ones, please', 'replace 1 and 3, please'],
  ['all square, only the goat stays upright', 'all square, except the goat'],
  ['wide: goat + ring. out: the van', 'goat and ring wide. the van out'],
  ['wide: the sea, the storm', 'wide: the sea, the storm'],
  ['without the bit while the band plays', 'without the bit while the band plays'],
  ['The goat upright please. My intern picked square, anyway', 'The goat upright please.'],
  ['the goat square, because we only print square ones. thanks', 'the goat square. thanks'],
  ['the goat, because it has to be square', 'the goat, because it has to be square'],
  ['The goat looks odd. I need it square', 'The goat looks odd. I need it square'],
])('%j says %j', (text, plain) => {
  // The match is exact, spaces included: "no goat and no van" has to end in a blank.
  expect(inPlainWords(text, made, facts)).toBe(plain)
})
