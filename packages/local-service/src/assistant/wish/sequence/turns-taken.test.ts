/*
 * Feeds the groups that groupsInTurn finds to inTurn, so a case checks both the order of five
 * clips and the words left over.
 */
import { expect, test } from 'vitest'

import { groupsInTurn, inTurn } from './turns-taken.ts'

const GROUPS: Record<string, string[]> = { choir: ['a', 'b'], band: ['c', 'd'], wide: ['a', 'd'] }
const named = (words: string) =>
  GROUPS[words.toLowerCase()] && { clips: GROUPS[words.toLowerCase()]!, isPiece: false }

// Choir and band give a, c in the first round and b, d in the second; e is in neither and stays
// last.
test.each([
  ['one choir, one band, one choir, one band', 'a c b d e', ''],
  ['Band, then choir, then band please', 'c a d b e', ''],
  ['and now mix them up a bit: one band, one choir, one band. ', 'c a d b e', ''],
  ['drop the last, and the order: choir, band, choir, band', 'a c b d e', 'drop the last'],
  ["I'd like one choir, one band, one choir, one band", 'a c b d e', "I'd like one"],
])('“%s” has groups take turns', (text, order, left) => {
  const { groups = [], left: rest } = groupsInTurn(text, named) ?? {}
  expect([inTurn(['a', 'b', 'c', 'd', 'e'], groups).join(' '), rest]).toEqual([order, left])
})

// The first and third repeat no name; the second does, but named knows no goat.
test.each(['one choir, one band', 'the choir, the goat, the choir', 'choir, band, wide'])(
  '“%s” lists none again and again',
  (text) => {
    expect(groupsInTurn(text, named)).toBeUndefined()
  },
)
