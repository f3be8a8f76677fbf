import { expect, test } from 'vitest'

import { withNumbersWritten } from './numbers-said.ts'

test.each([
  ['we lost eleven nil', 'we lost 11 zero'],
  ['four hundred and twelve gloves and nineteen of them', '412 gloves and 19 of them'],
  ['in nineteen ninety four', 'in 1994'],
  ['two thousand three hundred and forty metres', '2340 metres'],
  ['a hundred and eighty thousand euros', 'a 180000 euros'],
  ['one two three', 'one two three'],
  ['3 rules', 'three rules'],
  ['forty one farmers', '41 farmers'],
])('“%s” is written “%s”', (said, written) => {
  expect(withNumbersWritten(said.split(' ')).join(' ')).toBe(written)
})
