import { expect, test } from 'vitest'

import { withTitlesCounted } from './counted-titles.ts'
import type { Moment } from './moment.ts'

test.each([
  [['The pea (1)'], ['The pea']],
  [
    ['The pea (2)', 'The bride'],
    ['The pea', 'The bride'],
  ],
  [
    ['The pea', 'The bride', 'The pea (1)'],
    ['The pea (1)', 'The bride', 'The pea (2)'],
  ],
])('clips called %j are counted as %j', (titles, counted) => {
  const moments = titles.map((title) => ({ title }) as Moment)
  expect(withTitlesCounted(moments).map(({ title }) => title)).toEqual(counted)
})
