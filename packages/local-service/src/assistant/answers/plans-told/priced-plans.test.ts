import { expect, test } from 'vitest'

import { converse, planIn } from '../testing/bread-talk.ts'

test.each([
  [['3 clips'], 30],
  [['3 clips', 'make it 2, what does that cost?'], 20],
  [['3 clips', 'the professional way'], 90],
  [['3 clips', 'start', 'another one'], 10],
])('%j leads to a plan that tells its price', (messages, credits) => {
  const { card, text } = converse(messages)
  expect(card).toMatchObject({ type: 'brief', estimate: { creditsExpected: credits } })
  expect(text.match(/\d+ credits/g)).toEqual([`${credits} credits`])
})

test('nobody is offered more clips than they have credits for', () => {
  const { card, text } = converse(['10 clips'], [], 25)
  expect(card).toMatchObject({ brief: { outputs: 2 } })
  expect(text).toMatch(/^You have 25 credits left, which are enough for 2 clips/)
  expect(converse(['10 clips'], [], 5).text).toMatch(/^You have 5 credits left, and this costs 100/)
})

test('the price of a further plan is told with what was paid before', () => {
  const { text } = converse(['3 clips', 'start', 'another one', 'what does it cost?'])
  expect(text.match(/\d+ credits/g)).toEqual(['10 credits', '40 credits'])
})

test('what costs more than was allowed waits until more is allowed', () => {
  const messages = ['Edit my whole video, 20 credits max', 'A professional one, please']
  const { card, text } = converse(messages)
  expect([card, text]).toEqual([undefined, expect.stringMatching(/30 credits.* allowed 20/)])
  expect(planIn(converse([...messages, '30 credits are fine']))).toMatch(/^The whole video/)
})

test('who asks for the price of fewer clips is told how to get them', () => {
  const { card, text } = converse(['5 clips about bread', 'what would just one cost?'])
  expect([card, text]).toEqual([undefined, expect.stringMatching(/10 credits.*“make it 1”/)])
})
