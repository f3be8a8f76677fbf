import { expect, test } from 'vitest'

import { readingOf, type Present } from '../requests/index.ts'
import type { Estimate } from '../runs/estimates.ts'
import { asidesOf } from './asides.ts'
import { NOBODY } from './wish.ts'

const estimateOf = (creditsExpected: number) =>
  ({ minutesMin: 2, minutesMax: 4, creditsExpected }) as Estimate
const offer = {
  clips: 3,
  estimate: estimateOf(30),
  ways: { basic: estimateOf(30), advanced: estimateOf(90) },
  each: { own: 10, fast: 10 },
}
const credits = { spent: 30, left: 470 }

const answerTo = (text: string, isDone: boolean): string => {
  const present: Present = {
    state: isDone ? 'made' : 'plan',
    form: 'clips',
    count: 3,
    seconds: 30,
    about: ['the garden'],
  }
  const said = readingOf(text, present)
  const latest = { text, acts: said.acts, said, spoken: NOBODY, doubted: [], isChange: false }
  return asidesOf(latest, { present, lengthMs: 30_000, offer, isPriced: false, credits }).join(' ')
}

test.each([
  ['How long does it take?', false, /about 3 minutes/],
  ['and what does it cost?', false, /^30 credits, 10 for each/],
  ['what is the difference between fast and professional', false, /30 credits.*90/],
  ['What can you do?', false, /^(?:I can cut clips|Press the button)/],
  ['What will the weather be tomorrow?', false, /^I can't answer that/],
  ['asdf', false, /beyond me/],
  ['cancel', false, /^Nothing is running/],
  ['where did it go?', true, /under Projects/],
  ['how much does that cost', true, /\b[13]0 (?:credits|for each)/],
  ['how much have I spent so far?', true, /^You have spent 30 credits .* 470 are left/],
  ['can you post one every day at 9', true, /that you pick|when it is posted/],
  ['put one online every evening', true, /that you pick/],
  ['Perfect, thank you very much', true, /^You're welcome/],
  ['great work, thanks again and good night', true, /^You're welcome/],
  ['ok great', true, /^(?:Glad|You're welcome)/],
  ['👍', true, /^Glad you like it/],
  ['share', true, /press Share/],
])('"%s" is answered', (text, isDone, answer) => {
  expect(answerTo(text, isDone)).toMatch(answer)
})
