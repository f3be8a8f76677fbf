/*
 * Sends messages about finished clips through wishOfClips and checks whether a further version
 * comes beside a clip, takes its place, or brings an earlier one back. The last table tests
 * isKeepingOld by itself, on messages that may ask for nothing except that old versions stay.
 */
import { expect, test } from 'vitest'

import { isKeepingOld } from '../../finished-clips/versions-kept.ts'
import { clipsShowing, within } from '../../testing/clips-showing.ts'
import { wishOfClips } from '../clips-wanted.ts'

/** The ring without what became of its sign, and all of the roof */
const { made: MADE, facts: FACTS } = clipsShowing({ roof: [4, 6], ring: [0, 2] })
/**
 * The ring counts as newest, so a message that names no clip, like "the same clip a second time",
 * is about it.
 */
const THERE = { ...MADE, newest: ['ring'] }

/** What a plan changes, in how many sentences, and whether it keeps the old one */
function changedBy(text: string): string[] {
  // Kept entries are left out, so a clip missing from the result is one the plan doesn't touch.
  const { clips = [] } = wishOfClips(THERE, text, FACTS)!
  return clips
    .filter(({ becomes }) => becomes !== 'kept')
    .map(({ projectId, becomes, cut, lasting, isBeside }) => {
      // The count is told only where no length was asked for. With neither a cut nor a length the
      // look is empty and filtered out, which leaves a new clip as plain "another".
      const count = (cut?.parts ?? []).flatMap((part) => within(part)).length
      const look = lasting ? 'of another length' : cut ? `of ${count}` : ''
      return [projectId ?? 'another', becomes === 'replaced' ? 'goes' : look, isBeside && 'beside']
        .filter(Boolean)
        .join(' ')
    })
}

// "Too" alone asks for no second version: "make the roof one shorter, too" changes the roof
// itself, while "keep the long one" puts the new version beside it. Keeping the ring doesn't keep
// the old roof either.
test.each([
  [
    'I need the same clip a second time with the ending, for later. The first version must remain.',
    ['ring of 4 beside'],
  ],
  [
    'Leave my two clips untouched and make a further one of the ring, the whole story',
    ['ring of 4 beside'],
  ],
  ['a short version of it as well, keep the long one', ['ring of another length beside']],
  ['a short version of the roof one too, keep the long one', ['roof of another length beside']],
  ['keep the old ones, and one more about the trumpet', ['another']],
  ['make the roof one into a 10 second version', ['roof of another length']],
  ['make the roof one shorter', ['roof of another length']],
  ['keep the ring one, the roof one shorter', ['roof of another length']],
  ['make the roof one shorter, too', ['roof of another length']],
])('%j leads to %j', (text, changed) => {
  expect(changedBy(text)).toEqual(changed)
})

test.each([
  ['the long one back too, next to this one', ['roof', 'long', 'short']],
  ['back to how it was', ['roof', 'long']],
])('after a clip was cut, %j leaves %j', (text, left) => {
  const { made, facts } = clipsShowing({ roof: [4, 6], short: [0, 1], long: [0, 3] })
  // The short clip has taken the place of the long one, which is now found only in the earlier set
  // and as a key of successors. "Next to this one" must keep both, while "back to how it was"
  // swaps the short one out again.
  const there = {
    ...made,
    made: ['roof', 'short'],
    results: facts.resultsOf(['roof', 'short']),
    sets: [['roof', 'long']],
    successors: { long: 'short' },
    newest: ['short'],
  }
  expect(wishOfClips(there, text, facts)!.made).toEqual(left)
})

test.each([
  ['Please keep the old version as well. I need both.', true],
  ['no, keep both', true],
  ['keep the old ones too, thanks', true],
  ['keep the old one', false],
  ['keep the old version as well, and make the roof shorter', false],
  ['the roof, too', false],
])('%j says nothing but that old versions stay: %s', (text, isSaid) => {
  expect(isKeepingOld(text)).toBe(isSaid)
})
