/*
 * Pins the shape as part of a new clip's id: with one story told twice, only "9:16" and "16:9"
 * differ.
 */
import { expect, test } from 'vitest'

import { clipsStandingIn } from './standing-clips.ts'

test('a story that comes in two shapes stands there as two clips', () => {
  const story = { mediaId: 'film', startMs: 0, endMs: 9_000, title: 'The goat' }
  const clips = (['9:16', '16:9'] as const).map((aspect) => ({ becomes: 'new' as const, aspect }))
  const ids = clipsStandingIn(clips, [story, story]).map(({ id }) => id)
  expect(new Set(ids).size).toBe(2)
})
