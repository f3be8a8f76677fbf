import { expect, test } from 'vitest'

import { wantsToChoose } from './choosing-said.ts'

test.each([
  'Choose by hand',
  'let me choose myself',
  "No, that's wrong. I'll pick them myself.",
  "ugh, you don't understand. can i just pick?",
  'is there a list where I can select the clips manually?',
  "show me everything, I'll choose",
])('%j wants to choose by hand', (text) => {
  expect(wantsToChoose(text)).toBe(true)
})

test.each([
  "I can't decide, you pick",
  "I don't want to choose myself",
  'let me pick the second one with the dog',
  'choose the best ones',
  'the one where she picks the lock herself',
  'he picks it up by hand',
  "never mind, I'll do it myself",
  'can I choose the colour of the captions?',
])('%j orders something, or leaves the choice to others', (text) => {
  expect(wantsToChoose(text)).toBe(false)
})
