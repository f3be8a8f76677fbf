/*
 * Checks which descriptions of a story become an order for a new clip, which become a clip's
 * number, and which stay. The finished clips are real fixtures, but how much a story tells of some
 * words is counted here by shared word stems, so that the results can be worked out by hand.
 */
import { expect, test } from 'vitest'

import type { Facts } from '../facts.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withStoriesDescribed } from './stories-described.ts'
import { tellingIn } from './telling-words.ts'

const { made, facts } = finishedClips(BAKERS)
/**
 * Finds what is said in a story by the clips whose first part starts at the same millisecond, for
 * stories of which nothing is heard within their own range.
 */
const saidBy = ({ startMs }: { startMs: number }) =>
  made
    .made!.filter((id) => facts.partsOf(id)[0]!.startMs === startMs)
    .map(facts.saidIn)
    .join(' ')
const heard: Facts = {
  ...facts,
  // The counts have to come in the order of the stories, since the best one is looked up by its
  // place. It must be more than 1.5 times the next: 2 stems against 1 are enough, 3 against 2 are
  // not.
  toldOf: (name, stories) =>
    stories.map((story) => {
      const said = tellingIn(facts.saidWithin(story) || saidBy(story))
      return tellingIn(name).filter((stem) => said.includes(stem)).length
    }),
}

test.each([
  [
    'do the one with the man who paid with a trumpet, in landscape',
    'do one more about the man who paid with a trumpet, in landscape',
  ],
  [
    'the trumpet one and the one with the elephants, square',
    'one more about the trumpet and one about the elephants, square',
  ],
  ['the trumpet one, wide', 'one more about the trumpet, wide'],
  [
    "what's the other one you got with the trumpet? do that one too, but square",
    'do one more about the trumpet too, but square',
  ],
  ['the one where the wedding ring came back from Canada, square', 'clip 1, square'],
  [
    'drop the roof and do the one with the trumpet instead',
    'drop the roof and do one more about the trumpet instead',
  ],
  // What a clip shows, what somebody only asks, and what is like any story stay.
  ...[
    'the one with the wedding ring, wide',
    'make the roof one square',
    "what's the one with the trumpet?",
    'drop the one with the trumpet',
    'the roof one wide, and cut the bit where the wedding ring came back from Canada',
    'the one with the trumpet can go',
    'two more, the trumpet one and the one with the elephants',
    "that's the wrong one",
    'the funniest one in square',
    'the second one, wide',
    'the youtube one shorter',
  ].map((text) => [text, text]),
])('%j means %j', (text, meant) => {
  expect(withStoriesDescribed(text!, made, heard)).toBe(meant)
})
