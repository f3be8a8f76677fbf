/*
 * Sends a regretful message right after two clips went and checks which one returns. Numbers count
 * in the set before that change: "number 2" is the roof, though the van is second among those
 * left.
 */
import { expect, test } from 'vitest'

import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import { arranged } from './arranged.ts'

const { made: all, facts } = finishedClips(BAKERS_AND_MORE)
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
