import { expect, test } from 'vitest'

import { withUnusedTold } from './unused-stories.ts'

test.each([
  [
    "two short teasers, 10 sec each, from the ones we haven't used yet",
    'two more clips, 10 sec each',
  ],
  ['one more clip from stories that arent in there yet', 'one more clip'],
  ['two teasers from the ones with the dog', 'two teasers from the ones with the dog'],
])('“%s” orders %j', (text, order) => {
  expect(withUnusedTold(text)).toBe(order)
})
