import { expect, test } from 'vitest'

import { formerIn, setsIn, withBack } from './clip-sets.ts'

const setsOf = (...sets: string[]): string[][] => sets.map((set) => set.split(' '))

test.each([
  ['ring', setsOf('ring goat hail', 'goat hail'), {}, 'ring goat hail'],
  ['goat', setsOf('ring goat hail', 'ring hail', 'hail ring'), {}, 'hail ring goat'],
  ['goat', setsOf('ring goat hail', 'ring owl hail'), { goat: 'owl' }, 'ring goat owl hail'],
  ['goat', setsOf('ring goat hail', 'wide owl hail'), { ring: 'wide' }, 'wide goat owl hail'],
  ['goat', setsOf('ring goat hail', 'wide owl hail'), {}, 'wide owl goat hail'],
  ['goat', setsOf('ring goat', 'owl'), {}, 'goat owl'],
])('“%s” comes back to its place after %j', (id, sets, successors, there) => {
  expect(withBack(sets, successors, id, true).join(' ')).toBe(there)
})

test('the clips that went last come first among those from before', () => {
  const shown = (clips?: string[]) => ({ parts: [{ type: 'projects', clips }] })
  const [first, ...others] = setsOf('ring goat hail', 'ring owl hail', 'owl hail')
  const messages = [shown(first), { parts: [{ type: 'text' }] }, ...others.map(shown), shown()]
  expect(formerIn(setsIn(messages))).toEqual(['ring', 'goat'])
  expect(formerIn(setsIn([]))).toEqual([])
})
