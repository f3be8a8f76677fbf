import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { wishOfCuts } from './cut-wish.ts'

const { made: MADE, facts: FACTS } = finishedClips({
  ...BAKERS,
  wall: ['We used clay and hemp.', 'Thirty people came in wellies.', 'It just holds.'],
})

/** The clips that a message cuts, and what of it is left to whoever reads its other orders */
function partedBy(message: string): { cut: string[]; left: string[]; undone?: string[] } {
  const left: string[] = []
  const wish = wishOfCuts(MADE, message, FACTS, (earlier, order) => {
    left.push(order)
    return { ...earlier, latest: { ...earlier.latest!, said: { subjects: [] } as never } }
  })
  const cut = wish?.clips?.flatMap(({ cut, projectId }) => (cut ? projectId! : [])) ?? []
  return { cut, left, undone: wish?.latest?.undone }
}

test.each([
  [
    "haha lovely. But the ring one should stop before the lady writes that our stollen was dry, that's not exactly advertising! And I'd also like one with the taxi driver who gets his rolls at the back door",
    'ring',
    "I'd also like one with the taxi driver who gets his rolls at the back door",
  ],
  [
    "haha nice. roof one can start right at 'the roof nearly finished us', and i need the one where water comes out the light switch too",
    'roof',
    'i need the one where water comes out the light switch too',
  ],
  [
    'roof one should start at "the roof nearly finished us", and the wall max 10 sec',
    'roof',
    'the wall max 10 sec',
  ],
  [
    'Singing hymns to bees, how marvellous. Do add that one. And could the roof clip begin at "The roof nearly finished us"?',
    'roof',
    'Singing hymns to bees, how marvellous. Do add that one.',
  ],
])('“%s” cuts one clip, and what else it orders is done or told', (message, clip, order) => {
  const { cut, left, undone } = partedBy(message)
  expect(cut).toEqual([clip])
  // What names a finished clip is passed on with its number.
  expect(left.join().replace('clip 3', 'the wall')).toContain(order)
  expect(undone?.join()).toContain(order)
})

test('a summary among the clips is cut by no sentence, also beside an open plan', () => {
  const ring = { ...MADE.makings!.ring!, request: 'a summary of the best moments' }
  const there = { ...MADE, makings: { ...MADE.makings, ring } }
  const plan = { ...there, isDone: undefined, before: there, clips: [], request: 'a summary' }
  const message = 'the ring one without “We put a sign in the window.”'
  for (const wish of [there, plan])
    expect(wishOfCuts(wish, message, FACTS, (each) => each)).toBeUndefined()
})
