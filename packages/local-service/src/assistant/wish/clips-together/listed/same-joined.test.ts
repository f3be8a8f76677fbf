/*
 * Runs short messages through the rewriting of "the same for …" and "one more like this" into
 * plain orders to join clips, against one wish whose newest clip is a joined one.
 */
import { expect, test } from 'vitest'

import type { Facts } from '../../facts.ts'
import { BAKERS, finishedClips } from '../../testing/finished-clips.ts'
import { withSameJoined } from './same-joined.ts'

const { made, facts } = finishedClips({ ...BAKERS, joined: ['The ring and the roof.'] })
const FACTS: Facts = {
  ...facts,
  shownIn: (id) =>
    id === 'joined'
      ? [...facts.partsOf('ring'), { ...facts.partsOf('roof')[0]!, isJoint: true }]
      : facts.partsOf(id),
}
const JOINED = { ...made, newest: ['joined'] }

// Where the second text is undefined, the default makes the message expect itself: "the wide one"
// gives no number of clips, which the pattern needs.
test.each([
  [
    'great, now same for the two from the talk. and the single ones can go',
    'great, now put the two from the talk together in one clip. and the single ones can go',
  ],
  ['do the same with the other two please', 'put the other two together in one clip please'],
  ['same for the wide one', undefined],
  ['one more like this, wide: the van, the oven', 'one video of the van, the oven, wide'],
])('right after clips were put together, %j means %j', (text, told = text) => {
  expect(withSameJoined(text, JOINED, FACTS)).toBe(told)
})

test('"the same" is another order once clips were made, or changed, since', () => {
  const text = 'the same for the other two'
  expect(withSameJoined(text, { ...made, newest: ['ring'] }, FACTS)).toBe(text)
  // As a value here, "joined" counts as a changed clip, which stops only "the same for"; "one more
  // like this" is replaced before that check.
  const changed = { ...JOINED, successors: { before: 'joined' } }
  expect(withSameJoined(text, changed, FACTS)).toBe(text)
  // "One more like this" is like what that became.
  const other = 'one more like this: the van, the oven'
  expect(withSameJoined(other, changed, FACTS)).toBe('one video of the van, the oven')
})
