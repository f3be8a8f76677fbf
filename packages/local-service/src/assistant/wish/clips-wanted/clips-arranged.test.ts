/*
 * Runs messages about finished clips through `wishOfClips`, `withText` and `withDescribed`, and
 * checks which clips are left, in which order they stand, and how a description is rewritten into
 * clip numbers. All tests share one set in which the ring is there in two shapes, so a message has
 * to be told apart by shape as well as by topic.
 */
import { expect, test } from 'vitest'

import type { Facts } from '../facts.ts'
import { withDescribed } from '../named-clips/clips-described.ts'
import { clipsShowing } from '../testing/clips-showing.ts'
import { withText } from '../text-wish.ts'
import { wishOfClips } from './clips-wanted.ts'

/** The ring is there upright and wide, and is spoken of in the clip about the roof, too. */
const { made, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8], wide: [0, 3] })
const FACTS: Facts = {
  ...facts,
  resultsOf: (ids) => ({
    ...facts.resultsOf(ids),
    shapes: ids.map((id) => (id === 'wide' ? '16:9' : '9:16')),
    topics: ids.map((id) => `the ${id === 'wide' ? 'ring' : id}`),
  }),
  saidIn: (id) => facts.saidIn(id) + (id === 'roof' ? ' There was one ring in it.' : ''),
}
/**
 * The results come from `FACTS`, so the wish holds the same shapes and topics as its lookups.
 * `wide` stands last and is clip 4.
 */
const THERE = { ...made, results: FACTS.resultsOf(made.made!), newest: ['wide'] }

test.each([
  ['too many now. keep only the ring one and the trumpet', ['ring', 'trumpet', 'wide']],
  ['keep only the upright ring one and the trumpet', ['ring', 'trumpet']],
  ['keep both ring clips and the trumpet, delete the rest', ['ring', 'trumpet', 'wide']],
  ['no the opposite! i only want to keep the vertical ones', ['ring', 'roof', 'trumpet']],
])('%j leaves %j', (text, left) => {
  expect(wishOfClips(THERE, text, FACTS)!.made).toEqual(left)
})

test.each([
  ['swap the roof and the trumpet one', ['ring', 'trumpet', 'roof', 'wide']],
  ['swap the roof and the trumpet, trumpet should be first', ['trumpet', 'ring', 'roof', 'wide']],
])('%j only changes places: %j', (text, order) => {
  expect(withText(THERE, text, FACTS).made).toEqual(order)
})

test.each([
  ["kick out everything that's landscape", 'kick out clip 4'],
  ['delete everything vertical', 'delete clip 1 and clip 2 and clip 3'],
  ['remove all clips that are shorter than 15 seconds', 'remove clip 3'],
  ['make everything square', 'make everything square'],
  ['everything vertical please', 'everything vertical please'],
])('%j is read as %j', (text, read) => {
  const present = { state: 'made', form: 'clips', count: 4 } as const
  // A shape that picks clips becomes their numbers, but one that is ordered stays in words: "make
  // everything square" is left alone.
  expect(withDescribed(text, THERE.results, present)).toBe(read)
})
