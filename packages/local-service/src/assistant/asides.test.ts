import { expect, test } from 'vitest'

import type { Estimate } from '../runs/estimates.ts'
import { asideOf, isThanks } from './asides.ts'

const ESTIMATE = { minutesMin: 2, minutesMax: 4, creditsExpected: 30 } as Estimate

test.each([
  ['How long does it take?', /^About 3 minutes/],
  ['and what does it cost?', /^30 credits/],
  ['What can you do?', /^I can cut clips/],
  ['What is the weather like?', /^I can't answer that/],
  ['upright, please', /already: 3 clips, upright/],
  ['asdf', /beyond me/],
  ['Prepare the same brief again so I can change what I want and start over.', undefined],
])('"%s" changes no plan, and is answered', (text, answer) => {
  const aside = asideOf(text, '3 clips, upright', ESTIMATE)
  if (answer) expect(aside).toMatch(answer)
  else expect(aside).toBeUndefined()
})

test('thanks are thanks only without a further wish', () => {
  expect(['Thanks!', 'Perfect, thank you very much', 'ok great'].map(isThanks)).toEqual([
    true,
    true,
    true,
  ])
  expect(['Great, now 2 clips', 'Thank you page'].map(isThanks)).toEqual([false, false])
})
