/*
 * Pins the menu order for three creator types and for none, and the check on demo ids. AGENCY has
 * no order of its own and must match the null case.
 */
import { expect, test } from 'vitest'

import { demoMenuFor, isDemoId } from './demo-menu.ts'

test.each([
  ['SHORTS_REELS', 'edit stream gaming podcast youtube'],
  ['PODCASTER', 'podcast edit stream gaming youtube'],
  ['AGENCY', 'stream edit gaming podcast youtube'],
  [null, 'stream edit gaming podcast youtube'],
] as const)('the demos for %s', (type, order) => {
  expect(demoMenuFor(type).map(({ id }) => id)).toEqual(order.split(' '))
})

test('only the five demos have an address', () => {
  // constructor is a name that plain objects inherit, so it would slip through a careless key
  // lookup.
  expect(['edit', 'gaming', 'constructor', ''].map(isDemoId)).toEqual([true, true, false, false])
})
