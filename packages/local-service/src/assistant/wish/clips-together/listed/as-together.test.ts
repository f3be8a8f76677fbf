/*
 * Checks that asTogether drops a count or sum said twice, turns attaching into joining with the
 * leading clip named first, and leaves other wishes untouched.
 */
import { expect, test } from 'vitest'

import { asTogether } from './as-together.ts'

// Rows with equal columns guard against overreach: “one clip about tea” is a further clip since no
// digit follows “about”, and a logo is no story.
test.each([
  ['a little trailer pls, one clip, 30 sec tops', 'a little trailer pls, 30 sec tops'],
  [
    'a trailer of the ring and the goat, and one clip about tea',
    'a trailer of the ring and the goat, and one clip about tea',
  ],
  [
    'a teaser for the fair, so one video about 1 min, short bits',
    'a teaser for the fair about 1 min, short bits',
  ],
  [
    'put the goat onto the end of the ring one',
    'put the ring one and the goat together in one video',
  ],
  ['the ring and the goat in one, 15 s each, so 30.', 'the ring and the goat in one, 15 s each.'],
  ['add the logo to clip 3', 'add the logo to clip 3'],
])('“%s” is read as %j', (text, meant) => {
  expect(asTogether(text)).toBe(meant)
})
