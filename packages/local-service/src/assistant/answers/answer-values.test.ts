import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import { answeredByMeaning } from './film-questions.ts'

const SOME_MS = 20_500
const OTHER_MS = 40_500

const NOWHERE: Meanings = { passagesAbout: async () => [] }

/** Two clips of 21 seconds, and a third one of 42 */
const MADE = ['2 clips', 'start', 'one more', 'start']
const answerTo = (text: string): string =>
  converse([...MADE, text], ({ outputs }) => (outputs === 2 ? SOME_MS : OTHER_MS)).text

test.each([
  ['How long is everything together?', /1 minute 24 seconds together/],
  ["what's the total length?", /1 minute 24 seconds together/],
  ['how long are they?', /21 seconds, 21 seconds, and 42 seconds/],
  ['which one is the longest?', /The longest is number 3, “The first day”/],
  // "3." would be shown as the first point of a list, without the number.
  ['How many clips do I have now?', /^(?!\d+\.).*\b3\b/],
])('“%s” is answered from the clips that there are', (text, answer) => {
  expect(answerTo(text)).toMatch(answer)
})

test.each([
  'make the barking one longer, like 25 sec, and how much did all this cost me so far?',
  'make them longer, and how much did all this cost me so far?',
  'one more, and what have I spent so far?',
  'swap the second one, and what did the others cost me?',
  'delete the first one, and how many credits do I have left?',
])('“%s” is answered beside what is ordered', async (text) => {
  const { open } = converse([...MADE, text])
  const answered = await answeredByMeaning(open!, NOWHERE)
  expect([answered.text, answered.card]).toEqual([
    expect.stringMatching(/You have spent 30 credits/),
    expect.anything(),
  ])
})

test('the price of what is ordered is told once', () => {
  const { text } = converse([...MADE, 'one more, please. what do I pay for that?'])
  expect(text.match(/\d+ credits/g)).toEqual(['10 credits'])
})
