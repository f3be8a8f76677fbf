import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import { arranged } from './arranged.ts'

const { made: all, facts } = finishedClips({
  ...BAKERS,
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.'],
  van: ['The van broke down in the snow.', 'We sold bread out of it for a week.'],
})
/** The first two were taken out. */
const there = arranged(all, ['goat', 'van'], facts)

test.each([
  ['oops, not the second one', ['roof', 'goat', 'van']],
  ['wait, keep number 2', ['roof', 'goat', 'van']],
  ['oh no, not the ring one!', ['ring', 'goat', 'van']],
  ['sorry, leave the ring one in please', ['ring', 'goat', 'van']],
])('right after two clips went, %j leaves %j', (text, left) => {
  expect(withText(there, text, facts).made).toEqual(left)
})
