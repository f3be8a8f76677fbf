/*
 * Puts messages to wishOfClips over a made-up talk with some clips already cut from it, and checks
 * which sentences new clips show and what becomes of the old ones. The table goes through
 * plannedBy, which turns a wish into a flat list of strings. The later tests lay out clips that
 * overlap or tell a story in full, and look at the wish itself.
 */
import { expect, test } from 'vitest'

import { clipsShowing, SAID, within } from '../../testing/clips-showing.ts'
import { wishOfClips } from '../clips-wanted.ts'

/**
 * Both bounds count, so sentences 2 and 3 of the ring story and 7 and 8 about the trumpet are in
 * no clip yet.
 */
const CLIPS = clipsShowing({ ring: [0, 1], roof: [4, 6] })

/** What each new clip is to show, as far as that is known, and what changes beside that */
function plannedBy(text: string): string[] {
  const { clips = [], shows = [] } = wishOfClips(CLIPS.made, text, CLIPS.facts)!
  // A clip put together from several parts becomes one string, its sentences joined by spaces.
  const told = shows.map(({ parts, ...story }) =>
    (parts ?? [story]).flatMap((part) => within(part).map((each) => each.text)).join(' '),
  )
  // Kept clips are left out, so a row that lists only sentences also proves that no old clip
  // changes.
  const changed = clips.filter(({ becomes }) => becomes === 'changed' || becomes === 'replaced')
  const ends = changed.map(
    ({ projectId, isBeside }) =>
      `${projectId} ${isBeside ? 'comes anew beside the old one' : 'changes'}`,
  )
  return [...told, ...ends]
}

// Order counts within a row: new clips come before changed ones, and the trumpet comes before
// Canada although the message names it last.
test.each([
  ['The lady in Canada is missing, I want that as its own clip', [SAID[2]!.text]],
  ['one more clip with only “The beam underneath was like cake.”', [SAID[6]!.text]],
  ['And now the rest of the ring story as a separate clip', [`${SAID[2]!.text} ${SAID[3]!.text}`]],
  [
    'Leave the first clip as it is. I want a new clip, only the sign in the window',
    [SAID[1]!.text],
  ],
  ['one more, the man with the trumpet', [`${SAID[7]!.text} ${SAID[8]!.text}`]],
  [
    'two more: one with the lady in Canada and one with the trumpet',
    [`${SAID[7]!.text} ${SAID[8]!.text}`, SAID[2]!.text],
  ],
  ['one more about the ring', [`${SAID[2]!.text} ${SAID[3]!.text}`]],
  ['The ring one wide. And one more, only the beam', [SAID[6]!.text, 'ring changes']],
  [
    'also a 10 second version of the roof clip, besides the long one',
    ['roof comes anew beside the old one'],
  ],
  ['the Canada bit is missing in the ring one', ['ring changes']],
])('%j leads to %j', (text, outcome) => {
  expect(plannedBy(text)).toEqual(outcome)
})

// Sentence 2 lies in both clips, yet sharing it must not carry the change over to the shorter one.
test('a clip of a part stays where the clip of its whole story changes', () => {
  const { made, facts } = clipsShowing({ ring: [0, 3], canada: [2, 2], roof: [4, 6] })
  const { clips } = wishOfClips(made, 'the first one wide, please', facts)!
  expect(clips).toMatchObject([
    { projectId: 'ring', becomes: 'changed' },
    { projectId: 'canada', becomes: 'kept' },
    { projectId: 'roof', becomes: 'kept' },
  ])
})

test('of two clips that tell the same, only the one goes that a message tells apart', () => {
  const { made, facts } = clipsShowing({ long: [0, 3], short: [0, 1], roof: [4, 6] })
  expect(wishOfClips(made, 'throw the long ring one out', facts)!.made).toEqual(['short', 'roof'])
})

test('whoever orders one more about what a clip tells in full is not refused', () => {
  const { made, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6] })
  const { clips } = wishOfClips(made, 'another one about the roof', facts)!
  expect(clips!.map(({ becomes }) => becomes)).toEqual(['kept', 'kept', 'new'])
})

test('a clip that gets the shape of a longer one of its story takes the place of neither', () => {
  const { made, facts } = clipsShowing({ long: [0, 3], short: [0, 1], roof: [4, 6] })
  // Shapes are worked out from the ids asked for, so each stays with its clip whichever ids are
  // passed. Only the long one is upright at first, and the message gives the short one that same
  // shape.
  const resultsOf = (ids: string[]) => ({
    ...facts.resultsOf(ids),
    shapes: ids.map((id) => (id === 'long' ? ('9:16' as const) : ('16:9' as const))),
  })
  const there = { ...made, results: resultsOf(made.made!) }
  const { clips } = wishOfClips(there, 'make the second one upright', { ...facts, resultsOf })!
  expect(clips!.map(({ becomes }) => becomes)).toEqual(['kept', 'changed', 'kept'])
})
