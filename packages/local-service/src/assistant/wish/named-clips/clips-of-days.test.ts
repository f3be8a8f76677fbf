import { expect, test } from 'vitest'

import type { Wish } from '../wish.ts'
import { withDaysNumbered } from './clips-of-days.ts'

const plan = (request: string, count = 5): Wish => ({ request, count, links: [] })

test.each([
  [
    "wednesday's too sad, and friday and tuesday swap places",
    'clip 3 is too sad, and clip 5 and clip 2 swap places',
  ],
  ['make the Monday one square', 'make clip 1 square'],
  ['I post it on Friday, and the Sunday one too', 'I post it on Friday, and the Sunday one too'],
])('of five clips, “one a day”, “%s” means “%s”', (text, meant) => {
  expect(withDaysNumbered(text, plan('5 for the week, one a day'))).toBe(meant)
  expect(withDaysNumbered(text, plan('5 clips'))).toBe(text)
})
