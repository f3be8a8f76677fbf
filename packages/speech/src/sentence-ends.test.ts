import { expect, test } from 'vitest'

import { withSentenceEnds } from './sentence-ends.ts'

test.each([
  ['it costs fifty cents That means a lot', 'it costs fifty cents. That means a lot'],
  ['we met in Rome, And then I left', 'we met in Rome, And then I left'],
  ['ask Anna and I will say So what', 'ask Anna and I will say. So what'],
  [
    'I only run on Tuesdays, my neighbour waits for me there',
    'I only run on Tuesdays. My neighbour waits for me there',
  ],
  [
    'when I come home late, we eat toast with cheese',
    'when I come home late, we eat toast with cheese',
  ],
  ['we bought flour, the eggs, and some milk', 'we bought flour, the eggs, and some milk'],
])('%s', (heard, written) => {
  const words = heard.split(' ').map((text, at) => ({ text, start: at, end: at + 1 }))
  const ended = withSentenceEnds(words)
  expect(ended.map(({ text }) => text).join(' ')).toBe(written)
})

test('a run without any mark is parted where its speaker breathes before a new clause', () => {
  const said = [
    'I put on my shoes and walk around the block',
    'it takes me twelve minutes with the dog and ten alone',
  ]
  const words = said.flatMap((clause, place) =>
    clause.split(' ').map((text, at) => {
      const start = (place * 10 + at) * 300 + place * 100
      return { text, start, end: start + 300 }
    }),
  )
  const ended = withSentenceEnds(words).map(({ text }) => text)
  expect(ended.join(' ')).toContain('around the block. It takes me')
})
