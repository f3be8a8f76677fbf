/*
 * Checks that clips go or come back only if the message names them, and that otherwise the set
 * stays and a question follows. Some tests hand `withOnlyNamed` a change that is already made, to
 * see whether it lets it through; the others send whole messages through `withText`, up to the
 * answer to that question.
 */
import { expect, test } from 'vitest'

import { whichClipsOf } from '../../answers/which-clips.ts'
import { changedWish } from '../message/changed-wish.ts'
import type { Offer } from '../offer.ts'
import { clipsShowing } from '../testing/clips-showing.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { arranged } from './arranged.ts'
import { withOnlyNamed } from './only-named.ts'

const { made: MADE, facts: FACTS } = finishedClips(BAKERS)

/** Whether the clip of the ring goes, where a message was taken to want that */
function isOutAfter(text: string): boolean {
  // The ring is taken out whatever the text says; only what is read from the text can stop that.
  // "Dough" tells of the ring, "beam" of the roof, so the beam order puts the ring back.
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

const { made: ALL, facts: SHOWN } = clipsShowing({
  ring: [0, 3],
  roof: [4, 6],
  'short ring': [0, 1],
  'short roof': [4, 5],
})
/** Both were cut together. */
const CUT: Wish = {
  ...arranged(ALL, ['short ring', 'short roof'], SHOWN),
  isArranged: undefined,
  sets: [['ring', 'roof']],
  successors: { ring: 'short ring', roof: 'short roof' },
  newest: [],
}

// Two clips have an older version, so a single "old one" fits both and nothing changes until it is
// answered.
test.each([
  ['bring the old one back', undefined],
  ['The ring one is for my aunt. Can she have it as it was?', ['ring', 'short roof']],
  ['bring the old ones back', ['ring', 'roof']],
  ['undo that', ['ring', 'roof']],
])('of two that were changed together, %j brings back %j, or asks', (text, set) => {
  const next = withText(CUT, text, SHOWN)
  expect(next.made).toEqual(set ?? CUT.made)
  expect(next.latest!.isOfUnknown ?? false).toBe(set === undefined)
})

test('a person who is named before “him” tells which clip comes back', () => {
  const { made, facts } = finishedClips({
    ...BAKERS,
    tap: ['I am Ravi, and I was looking for the plumbers.', 'My tap still drips.'],
    tooth: ['The mayor bit into the cake.', 'He lost a tooth.'],
  })
  // The tap clip is out here and back in `next`. "Him" is traced to the last capitalised name
  // before it, not opening a sentence, that just one clip tells of: the tap one.
  const there = { ...arranged(made, ['ring', 'roof'], facts), isArranged: undefined }
  const text =
    'Haha, the wedding! Our treasurer misses Ravi now, he is in her family. Bring him back'
  const { latest } = changedWish(there, text, facts)
  const next: Wish = { ...arranged(there, ['ring', 'roof', 'tap'], facts), latest }
  expect(withOnlyNamed(there, next, facts).made).toContain('tap')
})

test('whoever is asked which clip they want back gets the one that they choose', () => {
  const asked = withText(CUT, 'bring the old one back', SHOWN)
  const { card } = whichClipsOf(asked)
  // Any other card gives no options, so the expectation on `chosen` fails.
  const options = card?.type === 'choices' ? (card.options as Offer[]) : []
  const chosen = options.map(({ reply }) => withText({ ...asked, options }, reply, SHOWN))
  // Each answer restores one clip and leaves the other short.
  expect(chosen.map((each) => each.made)).toEqual([
    ['ring', 'short roof'],
    ['short ring', 'roof'],
  ])
  expect(chosen.flatMap(({ latest }) => latest!.doubted)).toEqual([])
})
