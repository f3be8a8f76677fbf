import { expect, test } from 'vitest'

import { withSentenceEnds } from './sentence-ends.ts'

test.each([
  ['it costs fifty cents That means a lot', 'it costs fifty cents. That means a lot'],
  ['we met in Rome, And then I left', 'we met in Rome, And then I left'],
  ['ask Anna and I will say So what', 'ask Anna and I will say. So what'],
])('%s', (heard, written) => {
  const words = heard.split(' ').map((text, at) => ({ text, start: at, end: at + 1 }))
  const ended = withSentenceEnds(words)
  expect(ended.map(({ text }) => text).join(' ')).toBe(written)
})
