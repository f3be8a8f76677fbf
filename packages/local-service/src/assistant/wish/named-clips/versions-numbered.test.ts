/*
 * Checks three ways of speaking about versions of one clip in different shapes: calling them by
 * number, dropping the others where one is enough, and asking for a shape that is not there yet.
 * All three share one set of five clips, in which the ring is clips 1 and 3, the roof 2 and 4, and
 * the trumpet 5. The expected numbers follow from that order.
 */
import type { Aspect } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { presentOf } from '../clips-spoken-of/present.ts'
import { clipsShowing } from '../testing/clips-showing.ts'
import { withVersionEnough } from './version-enough.ts'
import { withMissingTold } from './version-missing.ts'
import { withVersionsNumbered } from './versions-numbered.ts'

/**
 * These go by place with the clips below, so moving an entry in one list without the other changes
 * every expected number.
 */
const SHAPES: Aspect[] = ['9:16', '9:16', '16:9', '16:9', '9:16']
/**
 * A clip and its wide version have the same range, as both rings have 0 to 3.
 */
const { made, facts } = clipsShowing({
  ring: [0, 3],
  roof: [4, 6],
  'wide ring': [0, 3],
  'wide roof': [4, 6],
  trumpet: [7, 8],
})
/**
 * The shapes have to come behind the spread, or those of presentOf would win.
 */
const clips = { ...presentOf(made, facts), shapes: SHAPES }

/** The ring and the roof are there upright and wide, and the trumpet only upright. */
test.each([
  ["I don't need the upright ring any more", "I don't need clip 1 any more"],
  ['the old uprights of the ring and the roof can go', 'clips 1 and 2 can go'],
  [
    'the two rings, make the upright one shorter, the wide one stays',
    'make clip 1 shorter, clip 3 stays',
  ],
  ['my ring drags, the wide one out', 'my ring drags, clip 3 out'],
  ['ring: upright out. roof: wide out', 'clip 1 out. clip 4 out'],
  ['for the ring I only need the wide one', 'clip 1 can go'],
  ['the upright ring shorter, wide one stays as it is', 'clip 1 shorter, clip 3 stays as it is'],
  // What may mean another one, or what was there before, stays as it was written.
  ['the upright trumpet shorter', 'the upright trumpet shorter'],
  [
    'the ring and the roof are lovely, the wide one out',
    'the ring and the roof are lovely, the wide one out',
  ],
  [
    'the ring is lovely. the first one out, the wide one shorter',
    'the ring is lovely. the first one out, the wide one shorter',
  ],
  ['the wide roof back as it was', 'the wide roof back as it was'],
  ['make the ring wide', 'make the ring wide'],
  ['it starts with “the wide ring”', 'it starts with “the wide ring”'],
])('%j speaks of single versions: %j', (text, numbered) => {
  expect(withVersionsNumbered(text, clips)).toBe(numbered)
})

// The space before “clip 1” belongs to the result. “The wide one” fits ring and roof alike, and
// the last row names two shapes, so both stay.
test.each([
  ['one ring is enough, the wide one', ' clip 1 can go'],
  ['trumpet out. the upright roof is enough, ditch the other', 'trumpet out. clip 4 can go'],
  ['the upright trumpet is enough', 'the upright trumpet is enough'],
  ['the wide one is enough', 'the wide one is enough'],
  ['all upright, one of each is enough', 'all upright, one of each is enough'],
  [
    'the wide ring is enough, the upright one can go',
    'the wide ring is enough, the upright one can go',
  ],
])(
  'what is enough takes out the other versions of that clip, and no other one: %j',
  (text, told) => {
    expect(withVersionEnough(text, clips)).toBe(told)
  },
)

// The trumpet is only there upright, so “square” is told as a shape to make and “upright” is not.
// No clip is called “dance”, so those words stay.
test.each([
  ['I want the square trumpet as well', 'I want the trumpet in square as well'],
  ['the upright trumpet too', 'the upright trumpet too'],
  ['a square dance too', 'a square dance too'],
])('a shape in which a clip is not there yet is one that it is to get: %j', (text, told) => {
  // Both versions get the same plain title here, in the order of the shapes, so a name finds each
  // of them whatever its shape.
  const titles = ['The ring', 'The roof', 'The ring', 'The roof', 'The trumpet']
  expect(withMissingTold(text, { ...clips, titles })).toBe(told)
})
