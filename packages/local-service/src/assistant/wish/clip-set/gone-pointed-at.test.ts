/*
 * Checks that words pointing at a deleted clip are swapped for its title, while other wording
 * comes back as it was. Three changes in a row build the history: a singular "the one" gets only
 * the van, the last to go, whereas a plural or "what" reaches back to the goat as well.
 */
import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { arranged } from './arranged.ts'
import { withGoneNamed } from './gone-pointed-at.ts'

/**
 * `short` opens with the roof's own first line, so that title is still there and the longer roof
 * clip never counts as gone.
 */
const { made, facts } = finishedClips({
  ...BAKERS,
  short: BAKERS.roof.slice(0, 1),
  goat: ['We bought a goat.', 'She ate the laundry first.'],
  van: ['The van broke down.', 'We sold bread out of it.'],
})
/** The roof one was shortened, and then the goat went, and the van. */
const there = [
  ['ring', 'short', 'goat', 'van'],
  ['ring', 'short', 'van'],
  ['ring', 'short'],
].reduce((wish, set) => arranged(wish, set, facts), made)

test.each([
  ['the one you deleted, bring it back', 'the clip "The van broke down.", bring it back'],
  [
    'i want the ones that you threw out back',
    'i want the clip "The van broke down." and the clip "We bought a goat." back',
  ],
  [
    'bring back what I threw out',
    'bring back the clip "The van broke down." and the clip "We bought a goat."',
  ],
  ['bring back the deleted clip', 'bring back the clip "The van broke down."'],
  ['the one where you threw out the bread', 'the one where you threw out the bread'],
])('%j names clips of which nothing is left', (text, told) => {
  const names = withGoneNamed(text, there, facts)
  // Splitting at the quotes and sorting the pieces leaves the order of the two titles open.
  const sorted = (words: string): string[] => words.split(/"/).toSorted()
  expect(sorted(names)).toEqual(sorted(told))
})
