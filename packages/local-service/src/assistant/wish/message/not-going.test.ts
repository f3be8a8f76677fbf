import { expect, test } from 'vitest'

import { planTold, SINGLY } from '../testing/long-clip.ts'
import { withText } from '../text-wish.ts'

test.each([
  'the goat must not go',
  "the goat clip can't go",
  'No, the goat clip itself must not go!',
  'the roof one stays',
])('“%s” takes nothing out, and cuts nothing', (text) => {
  expect(planTold(withText(SINGLY.there, text, SINGLY.facts))).toBe('ring roof goat loaf')
})
