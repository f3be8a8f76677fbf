import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { calledOff } from './called-off.ts'

const { made, facts } = finishedClips(BAKERS)
const FIRST: Wish = { request: '2 clips without the coffee', goal: 'CLIPS', count: 2, links: [] }
const FURTHER: Wish = {
  ...made,
  request: '1 more clip about the van',
  count: 1,
  isDone: undefined,
  clips: [
    ...made.made!.map((projectId) => ({ projectId, becomes: 'kept' as const })),
    { becomes: 'new' },
  ],
  before: made,
}

test.each([
  [
    'Forget all that please. Two clips: the bees, and the letter.',
    'Two clips: the bees, and the letter.',
  ],
  [
    'Start again: no changes to the bicycle clip. One clip with the bees.',
    'One clip with the bees.',
  ],
  ["Now it's four. Let's forget all that and begin afresh: one about naps", 'one about naps'],
  ['nah leave it, make the ring one square', 'make the ring one square'],
  ['ok cancel the summary', ''],
  ['nvm', ''],
  ['too expensive, leave it', ''],
  ['forget the new one, make it square', undefined],
  ["don't forget the bees", undefined],
  ['make it square, and leave it at that', undefined],
  ['without the van', undefined],
])('after “%s”, nothing of an open plan is left but “%s”', (text, left) => {
  for (const [plan, request] of [
    [FIRST, ''],
    [FURTHER, made.request],
  ] as const) {
    const off = calledOff(plan, text, facts)
    expect([off?.left, off?.there.request]).toEqual([left, left === undefined ? left : request])
  }
})

test('what is said of a clip that a plan shows calls off none', () => {
  const plan = {
    ...FIRST,
    shows: facts.storiesTold().map((part, at) => ({
      ...part,
      title: ['A goat', 'A van', 'An oven', 'A star'][at]!,
      score: 1,
    })),
  }
  expect(calledOff(plan, 'the goat is so sweet, leave it. the others wide', facts)).toBeUndefined()
})

test('“no new clip” calls a plan off that only makes one', () => {
  expect(calledOff(FURTHER, 'no new clip please', facts)).toBeDefined()
  const changed = { ...FURTHER.clips![0]!, becomes: 'changed' as const }
  const plan = { ...FURTHER, clips: FURTHER.clips!.with(0, changed) }
  expect(calledOff(plan, 'no new clip please', facts)).toBeUndefined()
})
