import { expect, test } from 'vitest'

import { changedWish } from '../message/changed-wish.ts'
import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { withAllNamedGone } from './all-named-gone.ts'
import { arranged } from './arranged.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)

test.each([
  ['get rid of the ring one and the goat one', ['roof', 'van']],
  ['drop the ring one, the goat one and the van one', ['roof']],
  ['the goat one is lovely. drop the ring one', ['roof', 'goat', 'van']],
  ['the ring and the goat one are alike, one of them can go', ['roof', 'goat', 'van']],
])('where only the ring went by %j, %j are left', (text, left) => {
  const { latest } = changedWish(made, text, facts)
  const next = { ...arranged(made, ['roof', 'goat', 'van'], facts), latest }
  expect(withAllNamedGone(made, next, text, facts).made).toEqual(left)
})
