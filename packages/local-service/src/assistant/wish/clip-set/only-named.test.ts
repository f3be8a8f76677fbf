import { expect, test } from 'vitest'

import { changedWish } from '../message/changed-wish.ts'
import { clipsShowing } from '../testing/clips-showing.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { arranged } from './arranged.ts'
import { withOnlyNamed } from './only-named.ts'

const { made: MADE, facts: FACTS } = finishedClips(BAKERS)

/** Whether the clip of the ring goes, where a message was taken to want that */
function isOutAfter(text: string): boolean {
  const { latest } = changedWish(MADE, text, FACTS)
  const next: Wish = { ...arranged(MADE, ['roof'], FACTS), latest }
  return !withOnlyNamed(MADE, next, FACTS).made!.includes('ring')
}

test('no clip goes at once while another one is named', () => {
  expect(isOutAfter('throw out the dough one')).toBe(true)
  expect(isOutAfter('throw out the first one')).toBe(true)
  expect(isOutAfter('throw out the beam one')).toBe(false)
  expect(isOutAfter('The dough one is fine. Throw out the beam one')).toBe(false)
})

test.each([
  ['bring the old one back', undefined],
  ['The ring one is for my aunt. Can she have it as it was?', ['ring', 'short roof']],
  ['bring the old ones back', ['ring', 'roof']],
  ['undo that', ['ring', 'roof']],
])('of two that were changed together, %j brings back %j, or asks', (text, set) => {
  const { made, facts } = clipsShowing({
    ring: [0, 3],
    roof: [4, 6],
    'short ring': [0, 1],
    'short roof': [4, 5],
  })
  const there = arranged(made, ['short ring', 'short roof'], facts)
  const successors = { ring: 'short ring', roof: 'short roof' }
  const wish = { ...there, isArranged: undefined, sets: [['ring', 'roof']], successors, newest: [] }
  const next = withText(wish, text, facts)
  expect(next.made).toEqual(set ?? wish.made)
  expect(next.latest!.isOfUnknown ?? false).toBe(set === undefined)
})
