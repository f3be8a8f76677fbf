import { expect, test } from 'vitest'

import { withItemsApart } from './items-apart.ts'

test.each([
  [
    'no! i want 1) cheese one in square 2) a new clip from the night shift',
    'no! i want cheese one in square. a new clip from the night shift',
  ],
  ['1. the ring one wide, 2. one more', 'the ring one wide. one more'],
  ['1) square 2) wide', '1) square 2) wide'],
  ['clip 1 and the 2) one', 'clip 1 and the 2) one'],
])('%j orders %j', (text, told) => {
  expect(withItemsApart(text)).toBe(told)
})
