import { expect, test } from 'vitest'

import type { Facts } from '../facts.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withStoriesDescribed } from './stories-described.ts'
import { tellingIn } from './telling-words.ts'

const { made, facts } = finishedClips(BAKERS)
const heard: Facts = {
  ...facts,
  toldOf: (name, stories) =>
    stories.map((story) => {
      const said = tellingIn(facts.saidWithin(story) || Object.values(BAKERS).flat().join(' '))
      return tellingIn(name).filter((stem) => said.includes(stem)).length
    }),
}

test.each([
  [
    'do the one with the man who paid with a trumpet, in landscape',
    'do one more about the man who paid with a trumpet, in landscape',
  ],
  ['the trumpet one, wide', 'one more about the trumpet, wide'],
  [
    "what's the other one you got with the trumpet? do that one too, but square",
    'do one more about the trumpet too, but square',
  ],
  // What a clip shows, what somebody only asks, and what is like any story stay.
  ...[
    'the one with the wedding ring, wide',
    'make the roof one square',
    "what's the one with the trumpet?",
    'drop the one with the trumpet',
    'the funniest one in square',
    'the second one, wide',
    'the youtube one shorter',
  ].map((text) => [text, text]),
])('%j means %j', (text, meant) => {
  expect(withStoriesDescribed(text!, made, heard)).toBe(meant)
})
