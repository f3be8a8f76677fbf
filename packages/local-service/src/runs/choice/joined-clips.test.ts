import { expect, test } from 'vitest'

import { shownMsOf } from '../clips/moment.ts'
import { toldStories } from './testing/told-stories.ts'

const STORIES = [
  [
    'My dog has a passport.',
    'They made him sit still for the picture on a little red chair that somebody had borrowed from the school next door, and he hated every single second of it until my wife came in with a sausage and a blanket.',
  ],
  [
    'Our roof blew off in March and landed on the school.',
    'The children painted it green and yellow, with a sun on the chimney.',
    'They sent it back with a drawing of a cow on it.',
  ],
]

test.each([
  ['about 13 seconds', false],
  ['about 15 seconds', true],
])('whether what is put together is too short for %s goes by all of it: %s', (lasting, isShort) => {
  const clip = toldStories(STORIES, 40_000).joined(lasting)
  // Its first story has a short sentence, and a long one that fits in neither.
  expect(Math.round(shownMsOf(clip) / 1_000)).toBe(10)
  expect(clip.isShort).toBe(isShort)
})
