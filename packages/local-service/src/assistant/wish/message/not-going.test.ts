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

test('a clip that stays what it is, but for its shape, is changed, and singles that can all go do', () => {
  const { there, facts } = SINGLY
  const shaped = withText(there, 'Clip 1 stays what it is, just wide', facts)
  expect(planTold(shaped)).toContain('16:9')
  expect(planTold(withText(there, 'the ring and the roof can both go', facts))).toBe('goat loaf')
})
