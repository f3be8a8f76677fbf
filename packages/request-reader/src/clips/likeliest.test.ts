import { expect, test } from 'vitest'

import { type KnownStory, type Shape, SHAPE_SETS } from './known-story.ts'
import { likeliest } from './likeliest.ts'

const storyOf = (...there: Shape[]): KnownStory => ({ there, planned: there, gone: [], said: '' })

/** Scores of a story with an upright, a wide or a square clip, and of one with none */
const scoresOf = (upright: number, wide: number, square: number): number[] => [
  0,
  upright,
  wide,
  -9,
  square,
  -9,
  -9,
  -9,
]

/** Scores by which this number is far likelier than any other */
const surelyOf = (number: number): Float32Array =>
  Float32Array.from({ length: 10 }, (_, at) => (at === number ? 9 : 0))

test('as many new stories come as are likely to, the likeliest first', () => {
  const stories = [storyOf('upright'), storyOf(), storyOf(), storyOf()]
  const shapes = [
    scoresOf(3, -4, -4),
    scoresOf(-2, -1.5, -4),
    scoresOf(0.5, -4, -4),
    scoresOf(0.2, -4, -4),
  ]
  const cases: [coming: number, added: number, after: Shape[][]][] = [
    [0, 0, [['upright'], [], [], []]],
    [1, 0, [['upright'], [], ['upright'], []]],
    [3, 0, [['upright'], ['wide'], ['upright'], ['upright']]],
    [2, 1, [['upright'], [], ['upright'], []]],
  ]
  for (const [coming, added, after] of cases) {
    const scores = { shapes, coming: surelyOf(coming), added: surelyOf(added) }
    const { sets, ...found } = likeliest(stories, scores)
    expect([coming, found.added, sets.map((set) => SHAPE_SETS[set])]).toEqual([
      coming,
      added,
      after,
    ])
  }
})
