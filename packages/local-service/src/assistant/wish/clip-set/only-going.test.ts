/*
 * Checks which side "only" falls on: with "should go" the named clips leave and the roof stays,
 * with "keep" they are what is left. In "only the ring stays and the goat can go", the unnamed
 * roof stays too.
 */
import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

const { made, facts } = finishedClips({
  ...BAKERS,
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.'],
})

test.each([
  ['Oh no, not all of them! Only the ring and the goat should go', ['roof']],
  ['only the ring and the goat on their own should go', ['roof']],
  ['keep only the ring and the goat can go', ['ring', 'goat']],
  ['only the ring stays and the goat can go', ['ring', 'roof']],
  ['only the ring, the others can go', ['ring']],
])('after %j there are %j', (text, left) => {
  expect(withText(made, text, facts).made).toEqual(left)
})
