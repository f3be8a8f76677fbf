import { expect, test } from 'vitest'

import { arranged } from '../clip-set/arranged.ts'
import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { planOfSet } from './several-orders.ts'
import { wishOfAlone } from './standing-alone.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)
/** The goat comes back, and the van goes. */
const there = { ...arranged(made, ['ring', 'roof', 'van'], facts), isArranged: undefined }
const plan: Wish = {
  ...planOfSet(there, { ...there, made: ['ring', 'roof', 'goat'] }),
  isDone: undefined,
}

test.each([
  ['the goat on its own', true],
  ['and the ring one stays alone', true],
  ['the van one on its own', false],
  ['the oven on its own', false],
  ['the goat on its own but shorter', false],
])('%j leaves a plan as it is: %s', (text, isSame) => {
  expect(wishOfAlone(plan, text, facts)?.clips === plan.clips).toBe(isSame)
})
