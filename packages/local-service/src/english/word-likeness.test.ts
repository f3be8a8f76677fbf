import { expect, test } from 'vitest'

import { wordLikenessOf } from './word-likeness.ts'

test.each([
  ['hail', 'hailstorm', 1],
  ['earthworms', 'worm', 1],
  ['port', 'passport', 0],
  ['rest', 'restaurant', 0],
])(
  'of "%s" and "%s", a word that nobody knows is told by its parts alone',
  (one, other, likeness) => {
    expect(wordLikenessOf(one, other)).toBe(likeness)
  },
)
