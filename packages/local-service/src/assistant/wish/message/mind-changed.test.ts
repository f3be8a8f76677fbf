import { expect, test } from 'vitest'

import { presentOf } from '../clips-spoken-of/present.ts'
import { clipsShowing } from '../testing/clips-showing.ts'
import { withText } from '../text-wish.ts'
import { withMindChanged } from './mind-changed.ts'

const { made: there, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })
const { present } = presentOf(there, facts)

/** What becomes of each clip that doesn't stay as it is */
function after(text: string): string[] {
  const { isArranged, made = [], clips = [], aspect } = withText(there, text, facts)
  if (isArranged)
    return there.made!.filter((id) => !made.includes(id)).map((id) => `${id} replaced`)
  return clips.flatMap(({ projectId = 'another', becomes, aspect: own = aspect }) => {
    if (becomes === 'kept') return []
    return becomes === 'replaced' ? `${projectId} replaced` : `${projectId} ${own}`
  })
}

test.each([
  ['drop the ring, actually no keep it, drop the roof one', ['roof replaced']],
  ['delete the ring one. actually leave it, delete the roof one', ['roof replaced']],
  ['lose the second one - hm no, the third', ['trumpet replaced']],
  ["drop the ring. hang on, don't, the trumpet instead", ['trumpet replaced']],
  ['drop the ring one, no wait, drop the roof one', ['roof replaced']],
  ['make the ring wide, no wait, the trumpet', ['trumpet 16:9']],
  ['make the ring wide, no wait, the trumpet square', ['trumpet 1:1']],
  ['make the ring one wide and drop the roof, no keep it', ['ring 16:9']],
  ['ring wide. hmm no, square', ['ring 1:1']],
  ['make all of them wide, no, just the ring', ['ring 16:9']],
  ['drop the first two, actually just the first', ['ring replaced']],
  [
    'make the ring wide and the roof square, sorry, the trumpet square',
    ['ring 16:9', 'trumpet 1:1'],
  ],
  ["bin the trumpet, or no, keep it, it's funny", []],
  ['drop the ring one, actually keep it', []],
  ['drop the roof one, no, keep it, but make it square', ['roof 1:1']],
  [
    'the trumpet wide. drop the ring, no wait, leave it in but shorter',
    ['ring 9:16', 'trumpet 16:9'],
  ],
  ['get rid of the roof. hmm, actually, no', []],
  ['drop the ring and the roof. no, leave the roof in', ['ring replaced']],
  ['swap the ring for another one. No, keep the ring, just make the roof wide', ['roof 16:9']],
])('%j does only what is not taken back: %j', (text, done) => {
  expect(after(text)).toEqual(done)
})

test('who cuts another sentence instead takes out no clip', () => {
  const text =
    'the ring one is long, cut the line about the dough, or no, leave it, drop the last one instead'
  expect(withMindChanged(text, present)).toBe('the ring one is long, cut the last line')
})

test.each([
  [
    'ring shorter, and one more, the cake. Actually make it two more, take the tank as well',
    'ring shorter, and two more, the cake, take the tank as well',
  ],
  ['two more, the tank and the cake. Actually only the cake', 'one more, the cake'],
  ['one more about the sea, no wait, make it three', 'three more about the sea'],
  ['one more, 20 seconds. no, make it 15 seconds', 'one more, 20 seconds. no, make it 15 seconds'],
])('a number that is said anew leaves all else as it was ordered: %j', (text, meant) => {
  expect(withMindChanged(text, present)).toBe(meant)
})

test.each([
  'make the ring one wide. actually drop the roof one',
  'drop the ring, no, drop the roof too',
  'drop the ring. no, the roof one is fine',
  'drop the ring one. no music please',
  'the ring one wide, and make that one shorter',
  'the roof one out, sorry. The ring one is lovely',
  'the ring one starts with “drop it, no, keep it”, that has to go',
  'no. 1 wide, no. 3 out',
])('%j takes nothing back', (text) => {
  expect(withMindChanged(text, present)).toBe(text)
})
