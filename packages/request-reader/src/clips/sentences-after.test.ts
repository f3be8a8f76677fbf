import { expect, test } from 'vitest'

import { type KnownSentence, sentencesAfter } from './sentences-after.ts'

const BESIDE = 3
const SAID = [
  'Before that I worked in a bank.',
  'Nobody liked the canteen.',
  'I left in June.',
  'The boiler broke in January, and we sat there in our coats.',
  'The roofer came and drank all our tea.',
  'Then my grandmother found a curtain ring in the pipe.',
  'She put it on and wore it for a week.',
  'The cat slept in the oven that winter.',
  'In spring we moved to the coast.',
  'My brother keeps bees.',
  'He has been stung forty times.',
  'Honey is heavy.',
]

/** The clip shows its story but for one sentence that went. */
const sentencesWithout = (gone?: number): KnownSentence[] =>
  SAID.map((said, at) => {
    const isOfStory = at >= BESIDE && at < SAID.length - BESIDE
    const isThere = isOfStory && at - BESIDE !== gone
    return { said, isBeyond: !isOfStory, isThere, isPlanned: isThere, wasThere: isOfStory }
  })

test('a message tells where a clip begins and ends, and which sentences go or come back', () => {
  const cases: [text: string, shown: number[], gone?: number][] = [
    ['without the sentence about the roofer', [0, 2, 3, 4, 5]],
    ['start with the roofer', [1, 2, 3, 4, 5]],
    ['the last sentence can go', [0, 1, 2, 3, 4]],
    ['put the bit about the cat back in', [0, 1, 2, 3, 4, 5], 4],
  ]
  for (const [text, shown, gone] of cases) {
    const after = sentencesAfter(text, [], sentencesWithout(gone), false)
    const found = after.flatMap((isShown, at) => (isShown ? at - BESIDE : []))
    expect([text, found]).toEqual([text, shown])
  }
})
