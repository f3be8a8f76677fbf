import { expect, test } from 'vitest'

import { readingOf } from '../requests/index.ts'
import type { Estimate } from '../runs/estimates.ts'
import { asidesOf } from './asides.ts'

const estimate = { minutesMin: 2, minutesMax: 4, creditsExpected: 30 } as Estimate

const answerTo = (text: string, isDone: boolean): string => {
  const present = { state: isDone ? 'made' : 'plan', form: 'clips', count: 3, seconds: 30 } as const
  const said = readingOf(text, present)
  const latest = { text, acts: said.acts, said, results: [], doubted: [] }
  return asidesOf({ latest, goal: 'CLIPS', isDone }, estimate).join(' ')
}

test.each([
  ['How long does it take?', false, /^About 3 minutes/],
  ['and what does it cost?', false, /^30 credits/],
  ['What can you do?', false, /^I can cut clips/],
  ['What is the weather like?', false, /^I can't answer that/],
  ['asdf', false, /beyond me/],
  ['cancel', false, /^Nothing is running/],
  ['where did it go?', true, /under Projects/],
  ['can you post it to TikTok', true, /press Share/],
  ['how much does that cost', true, /^30 credits/],
  ['Perfect, thank you very much', true, /^You're welcome/],
  ['great work, thanks again and good night', true, /^You're welcome/],
  ['ok great', true, /^Glad you like it/],
  ['👍', true, /^Glad you like it/],
])('"%s" is answered', (text, isDone, answer) => {
  expect(answerTo(text, isDone)).toMatch(answer)
})
