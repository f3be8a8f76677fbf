/*
 * Scores three sentences together and checks, kind by kind, which one ranks highest, whatever the
 * scores themselves are.
 */
import { expect, test } from 'vitest'

import { kindsSaid } from './kinds.ts'

const [FUNNY, SAD, , USEFUL] = [0, 1, 2, 3]

test('of sentences that lie in the same direction, the words tell what kind of thing each of them is', () => {
  const said = [
    'Everybody laughed at the goose.',
    'She died, and we cried.',
    'Never use too much oil.',
  ]
  // Identical all-zero meanings favour no sentence, so only the words can set them apart.
  const kinds = kindsSaid(
    said,
    said.map(() => new Float32Array(512)),
  )
  const most = (kind: number): number => {
    const values = kinds.map((own) => own[kind]!)
    return values.indexOf(Math.max(...values))
  }
  // These are positions in `said`, not kinds: USEFUL is 3, but its sentence stands at 2.
  expect([FUNNY, SAD, USEFUL].map((kind) => most(kind!))).toEqual([0, 1, 2])
})
