/*
 * Checks that withSequence puts a plan of clips still to be made into the order a message tells,
 * read from the stories in `shows`. Three told sentences, one for each minute of film, feed the
 * faked facts, so a story's start in minutes names it. The callback that gets the rest of a
 * message hands the wish back as it was, so nothing but the order can change.
 */
import { expect, test } from 'vitest'

import type { ToldStory } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { withSequence } from './with-sequence.ts'

const SAID = [
  'We took the ferry across the lake, and it rained.',
  'The goat ate my passport at the border.',
  'Okay, the money. We spent four hundred in a week.',
]
/**
 * The index is also the minute of the start: story 2 starts at 120,000 ms, and dividing by 60,000
 * gives 2 back. The title ends after 20 characters, so “passport” stands whole only in what
 * saidWithin gives.
 */
const storyOf = (at: number): ToldStory => {
  const [startMs, endMs] = [at * 60_000, at * 60_000 + 30_000]
  return { mediaId: 'film', startMs, endMs, title: SAID[at]!.slice(0, 20), score: 50 }
}
const FACTS = {
  videoMs: 180_000,
  mediaIds: ['film'],
  partsOf: () => [],
  shownIn: () => [],
  filmsIn: () => [],
  filmCalled: () => undefined,
  meantIn: () => [],
  toldOf: () => [],
  showing: () => [],
  saidIn: () => '',
  saidWithin: ({ startMs }: ToldStory) => SAID[startMs / 60_000],
  resultsOf: () => ({ projectIds: [], titles: [], shapes: [] }),
} as unknown as Facts
/**
 * Stands as money, ferry, goat, which is not the order of the film: [0, 1, 2] can only come from
 * moving them.
 */
const PLAN: Wish = {
  request: '3 clips of the best moments',
  goal: 'CLIPS',
  count: 3,
  links: [],
  media: ['film'],
  shows: [2, 0, 1].map(storyOf),
}

test.each([
  ['put the goat first', [1, 2, 0]],
  ['can you put the money one last?', [0, 1, 2]],
  ['in the order they happen in the video please', [0, 1, 2]],
  ['put them in chronological order', [0, 1, 2]],
  ['the goat should be number 1 and the money number 2', [1, 2, 0]],
  ['put the money one second', [0, 2, 1]],
  // It orders nothing of what is planned.
  ['how long is the first one?', undefined],
  ['make the first one square', undefined],
])('a plan for the money, the ferry and the goat, and then “%s”: %j', (message, order) => {
  const stories = withSequence(PLAN, message, FACTS, (same) => same)?.shows
  expect(stories?.map(({ startMs }) => startMs / 60_000)).toEqual(order)
})

test.each([
  ['no passport story please. and the ferry one first', 'no passport story please.', [0, 2, 1]],
  ['make them 10 seconds, and put the goat first', 'make them 10 seconds', [1, 2, 0]],
  ['put the goat first', undefined, [1, 2, 0]],
  ['the goat first, and call the ferry one Rain', 'call the ferry one Rain', [1, 2, 0]],
])('“%s” does %j as well as it orders the clips', (message, rest, order) => {
  // Stays empty where the message is nothing but an order, so read[0] is then undefined. The
  // callback drops no story, which is why the refused passport one still stands in [0, 2, 1].
  const read: string[] = []
  const plan = withSequence(PLAN, message, FACTS, (same, text) => {
    read.push(text)
    return same
  })
  expect(read[0]).toBe(rest)
  expect(plan?.shows?.map(({ startMs }) => startMs / 60_000)).toEqual(order)
})
