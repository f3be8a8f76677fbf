import { expect, test } from 'vitest'

import { filmWordOf } from '../../film-names/film-words.ts'
import type { PresentPlan } from './present.ts'
import { placesNamed } from './spoken-results.ts'

const [DOGS, TALK] = [filmWordOf('dogs'), filmWordOf('talk')]

const CLIPS = {
  titles: ['The oven', 'A letter', 'The sea', 'My dog Bruno', 'The oven'],
  shapes: ['9:16', '9:16', '9:16', '16:9', '16:9'],
  films: [[TALK], [DOGS], [TALK], [DOGS], [TALK]],
  newest: [3, 4],
  added: [3, 4],
  spokenOf: [1, 2],
  called: () => [],
} as unknown as PresentPlan

test.each([
  ['the two wide ones', [3, 4]],
  ['the second wide one', [4]],
  ['the new one', [4]],
  ['the first of the new ones', [3]],
  ['the old ones', [0, 1, 2]],
  ['the new oven one', [4]],
  [`the ${DOGS} ones`, [1, 3]],
  [`the second ${DOGS} clip`, [3]],
  [`the first ${TALK} clip`, [0]],
  [`the wide ${DOGS} one`, [3]],
  [`the first and the wide ${DOGS} one`, [0, 3]],
  ['clip 2, the upright one', [1]],
  ['those two', [1, 2]],
  ['the second of those', [2]],
  ['the other three', [0, 3, 4]],
  ['the oven', [0, 4]],
])('of the clips that there are, “%s” are %j', (words, places) => {
  expect(placesNamed(words, CLIPS)).toEqual(places)
})
