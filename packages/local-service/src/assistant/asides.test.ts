import { expect, test } from 'vitest'

import type { Estimate } from '../runs/estimates.ts'
import { asideOf, isThanks } from './asides.ts'

const estimate = { minutesMin: 2, minutesMax: 4, creditsExpected: 30 } as Estimate
const PLAN = { text: '3 clips, upright', estimate, isDone: false }

test.each([
  ['How long does it take?', /^About 3 minutes/],
  ['and what does it cost?', /^30 credits/],
  ['What can you do?', /^I can cut clips/],
  ['What is the weather like?', /^I can't answer that/],
  ['upright, please', /already: 3 clips, upright/],
  ['asdf', /beyond me/],
  ['start clip 3 earlier', /beyond me/],
  ["Hmm, I don't like it", /^What should be different/],
  ['cancel', /^Nothing is running/],
  ['Looks good', undefined],
  ['Yes, go ahead', undefined],
  ['Prepare the same brief again so I can change what I want and start over.', undefined],
])('"%s" changes no plan, and is answered', (text, answer) => {
  const aside = asideOf(text, PLAN)
  if (answer) expect(aside).toMatch(answer)
  else expect(aside).toBeUndefined()
})

test('kind words are only that without a further wish', () => {
  const texts = ['Thanks!', 'Perfect, thank you very much', 'Thanks, now 2 clips', 'ok great']
  expect(texts.map(isThanks)).toEqual([true, true, false, false])
  const farewells = [
    'thats perfect, thank you so much!! have a nice weekend',
    'Thanks a lot for your help, Peter',
    'great work, thanks again and good night',
    'Thanks, 2 clips about bread. Have a nice weekend',
    'Thanks! Shorter.',
    'Thanks for your help. Again, please',
  ]
  expect(farewells.map(isThanks)).toEqual([true, true, true, false, false, false])
  expect(asideOf('ok great', { ...PLAN, isDone: true })).toBe('Glad you like it.')
})
