import { expect, test } from 'vitest'

import { LEARNT, learntFrom } from './typical-questions.ts'

test('what is learnt of questions comes from those that there are', () => {
  expect(LEARNT.from, 'run learn-questions.ts with Node').toBe(learntFrom())
})
