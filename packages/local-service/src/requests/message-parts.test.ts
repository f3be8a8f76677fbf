import { expect, it } from 'vitest'

import { readingOf } from './read-message.ts'

const THERE = { state: 'made', form: 'clips', count: 3, seconds: 28 } as const

it('reads each question of a message by itself', () => {
  const askedIn = (message: string) =>
    readingOf(message, THERE).questions?.map(({ acts, subjects }) => [...acts, ...subjects].join())
  expect(askedIn('what does that cost, and how long will it take?')).toEqual([
    'price',
    'state,wait',
  ])
  expect(askedIn('Are there captions on them? And how do I get them onto my phone?')).toEqual([
    'ask,given',
    'place,publish',
  ])
  expect(askedIn('how do I download and share them?')).toBeUndefined()
  expect(askedIn("A hook? What's that?")).toBeUndefined()
  expect(askedIn('do you post them or do I have to?')).toBeUndefined()
  expect(askedIn('make the first one square. what do I pay for that?')).toEqual(['price'])
})
