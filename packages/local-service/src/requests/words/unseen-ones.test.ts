import { expect, test } from 'vitest'

import { withUnseenTold } from './unseen-ones.ts'

test.each([
  ['2 others i havent seen, upright', '2 more, upright'],
  ["two that I haven't seen yet, square", 'two more, square'],
  ["another funny one I haven't seen before", 'another funny one'],
  ["the two I haven't seen", "the two I haven't seen"],
  ["I haven't seen the second one", "I haven't seen the second one"],
])('%j means %j', (text, told) => {
  expect(withUnseenTold(text)).toBe(told)
})
