import { expect, test } from 'vitest'

import { withBack, withSuccessors } from './clip-set.ts'

test('one of two clips that took each other’s place comes back once both are gone', () => {
  const successors = withSuccessors({}, ['wide', 'tall'], { tall: 'wide', wide: 'tall' })
  const sets = [['wide', 'tall'], ['other']]
  expect(withBack(sets, successors, 'tall', false)).toEqual(['tall', 'other'])
})
