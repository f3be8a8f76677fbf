import { expect, test } from 'vitest'

import { withEdgesCounted } from './edges-counted.ts'

test.each([
  ['the two first ones in wide as well', 'the first two in wide as well'],
  ['the 2 last can go', 'the last 2 can go'],
  ['without the two last sentences', 'without the last two sentences'],
  ['put the two last ones together', 'put the last two together'],
  ['put the two last', 'put the two last'],
  ['we had the three last week', 'we had the three last week'],
])('“%s” counts clips as “%s”', (text, counted) => {
  expect(withEdgesCounted(text)).toBe(counted)
})
