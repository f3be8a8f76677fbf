/*
 * Checks that a second message can correct the order before it: the first order's result is undone
 * and both are read as one. "The trumpet one too" takes nothing back, so there the roof stays out
 * and the trumpet follows.
 */
import { expect, test } from 'vitest'

import { clipsShowing } from '../testing/clips-showing.ts'
import { withText } from '../text-wish.ts'
import { arranged } from './arranged.ts'

const { made, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })

test.each([
  ['take out the first two', ['trumpet'], 'sorry, only the first', ['roof', 'trumpet']],
  ['take out the roof one', ['ring', 'trumpet'], 'no, the trumpet one', ['ring', 'roof']],
  [
    'take out the roof one',
    ['ring', 'trumpet'],
    'no wait, leave it in. the trumpet one out',
    ['ring', 'roof'],
  ],
  ['take out the roof one', ['ring', 'trumpet'], 'the trumpet one too', ['ring']],
])('after %j, which left %j, %j leaves %j', (arrangedBy, left, text, set) => {
  // The correction is only tried where `arrangedBy` holds the earlier order.
  const there = { ...arranged(made, left, facts), isArranged: undefined, arrangedBy }
  expect(withText(there, text, facts).made).toEqual(set)
})
