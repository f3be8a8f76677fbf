import { expect, test } from 'vitest'

import { withTitlesCounted } from './counted-titles.ts'

const PEA = { title: 'The pea', shows: 'pea' }
const BRIDE = { title: 'The bride', shows: 'bride' }
const NAMED = { title: 'Interview (2)', shows: 'talk', isNamed: true }

test.each([
  ['one that is left of several', [{ ...PEA, title: 'The pea (2)' }, BRIDE], 'The pea, The bride'],
  [
    'two stories',
    [PEA, BRIDE, { title: 'The pea (1)', shows: 'soup' }],
    'The pea (1), The bride, The pea (2)',
  ],
  ['two shapes of one story', [PEA, { ...PEA, title: 'The pea (2)' }], 'The pea, The pea'],
  ['what somebody has named', [NAMED, { ...NAMED, shows: 'song' }], 'Interview (2), Interview (2)'],
])('clips that are called the same are counted: %s', (_, clips, counted) => {
  const titles = withTitlesCounted(clips, ({ shows }) => shows).map(({ title }) => title)
  expect(titles.join(', ')).toBe(counted)
})
