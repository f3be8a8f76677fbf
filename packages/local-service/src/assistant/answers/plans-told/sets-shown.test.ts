import { expect, test } from 'vitest'

import { converse } from '../../../judged/converse.ts'

test.each([
  ['put the third one first', /^They stand in that order now/],
  ['put the third one first | undo', /^They stand as they did before/],
  [
    'drop the second | put the last one first and bring the second one back',
    /^You have “The long way” back.*All of them stand in that order now/,
  ],
])('all that is done at once by %j is told', (texts, told) => {
  expect(converse(['4 clips', 'start', ...texts.split(' | ')]).text).toMatch(told)
})
