import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { wishOfLinesExchanged } from './lines-exchanged.ts'

const { made, facts } = finishedClips({
  ...BAKERS,
  goat: ['We bought a goat.', 'She ate the laundry first.', 'Then she ate a hat.'],
})
/** The last sentence of each story is told, and not shown. */
const known = {
  ...facts,
  spokenNear: (id: string) =>
    facts.spokenNear(id)?.map((each, at) => ({ ...each, isShown: at < 2, isThere: at < 2 })),
}

test.each([
  ['the goat one with the hat at the end instead of the laundry', 'goat', []],
  [
    'one more about the van, and do the goat one with the hat instead of the laundry',
    'goat',
    ['one more about the van, and'],
  ],
  [
    'in the ring one, swap the sign for the lady in Canada. and make it square',
    'ring',
    ['and make clip 1 square'],
  ],
  ['the van one instead of the goat one', undefined, []],
  ['the goat one with the trumpet instead of the laundry', undefined, []],
])('%j exchanges sentences of %s, which tells both', (text, clip, rest) => {
  const left: string[] = []
  const plan = wishOfLinesExchanged(made, text, known, (there, order) => {
    left.push(order)
    return { ...there, latest: { ...there.latest!, said: { subjects: [] } as never } }
  })
  const cuts = plan?.clips?.filter(({ cut }) => cut) ?? []
  expect(cuts.map(({ projectId }) => projectId)).toEqual(clip ? [clip] : [])
  // The first sentence, and the one that comes
  expect(cuts.every(({ cut }) => cut!.parts.length === 2)).toBe(true)
  expect(left).toEqual(rest)
})

test('what a clip shows already only stays', () => {
  const text = 'the ring one with the wedding instead of the sign'
  const plan = wishOfLinesExchanged(made, text, known, (there) => there)
  const { cut } = plan!.clips!.find(({ projectId }) => projectId === 'ring')!
  expect(cut!.told).toMatch(/^with only “One year/)
  expect(cut!.parts).toHaveLength(1)
})
