import { expect, test } from 'vitest'

import { stayingIn } from './going-first.ts'

const STORY = [
  'Once a gentleman lost his wedding ring in the sea lion pool.',
  'The young male, Pickle, had it on his nose before I had even got the net.',
  'It was a Tuesday, I think, or maybe it was a Wednesday.',
  'In the end I swapped it for two mackerel and a squid.',
  'His wife said she would have taken the mackerel.',
]
const saidIn = (texts: string[]) => texts.map((text) => ({ text, lengthMs: text.length * 70 }))

test('a story gets shorter sentence by sentence, from what tells least of it to one that is left', () => {
  const staying = stayingIn(saidIn(STORY))
  expect(staying[2]).toBeLessThan(0.5)
  expect(staying.toSorted((one, other) => one - other)).toEqual([0, 0.25, 0.5, 0.75, 1])
})

test('a long one loses several at a time, and a single sentence stays', () => {
  const long = stayingIn(saidIn([...STORY, ...STORY, ...STORY, ...STORY, ...STORY]))
  expect(new Set(long).size).toBeLessThan(20)
  expect([Math.min(...long), Math.max(...long)]).toEqual([0, 1])
  expect(stayingIn(saidIn(['It was a Tuesday.']))).toHaveLength(1)
})
