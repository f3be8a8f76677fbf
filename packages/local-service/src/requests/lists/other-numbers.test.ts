import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

test.each([
  [['a clip about the 24/7 service'], /^1 clip about the 24\/7 service$/],
  [['one short before 18:00 today please'], /^1 clip of the strongest moments$/],
  [['Event: Sat 14 June, 19:30, doors 18:45. 2 clips to announce it'], /^2 clips of/],
  [['3 clips', 'start', 'post the first one at 18:00 and the second at 19:00'], undefined],
  [['3 clips', 'start', 'I need the second one by 17:00'], undefined],
])('%j speaks of no part of a film', (messages, plan) => {
  const told = converse(messages).plan
  if (plan) expect(told).toMatch(plan)
  else expect(told).toBeUndefined()
})
