/*
 * Checks that an order hanging on "if it's still there" keeps its order where the clip is there,
 * and loses it where the clip is gone or replaced.
 */
import { expect, test } from 'vitest'

import { presentOf } from '../clips-spoken-of/present.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withGoneLeft } from './if-still-there.ts'

const { made, facts } = finishedClips(BAKERS)
/**
 * With "roof" as a successor, "the old roof one" finds no place left, although a roof clip exists.
 */
const there = { ...made, successors: { 'long roof': 'roof' } }

test.each([
  ["One more. And the ring one can go if it's still there", 'One more. And the ring one can go'],
  ["One more. And the old roof one can go if it's still there", 'One more.'],
  ['One more. The tax ones can go, if they are still in there', 'One more.'],
  ['The ring one can go', undefined],
])('%j takes out nothing that has gone already', (text, left = text) => {
  expect(withGoneLeft(text, presentOf(made, facts), there)).toBe(left)
})
