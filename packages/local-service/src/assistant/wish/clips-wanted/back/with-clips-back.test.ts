import { expect, test } from 'vitest'

import { earlierIn } from '../../clip-set/clips-gone.ts'
import type { Facts } from '../../facts.ts'
import { clipsShowing } from '../../testing/clips-showing.ts'
import type { Wish } from '../../wish.ts'
import { wishOfChosenBack, wishOfClips } from '../clips-wanted.ts'

/** The ring and the roof were cut after they were made, and the trumpet went. */
const { made: MADE, facts: FACTS } = clipsShowing({
  ring: [0, 3],
  roof: [4, 6],
  trumpet: [7, 8],
  'short ring': [0, 1],
  'short roof': [4, 5],
})
const SET = ['short ring', 'short roof']
const THERE: Wish = {
  ...MADE,
  made: SET,
  results: FACTS.resultsOf(SET),
  sets: [
    ['trumpet', 'ring', 'roof'],
    ['trumpet', 'short ring', 'short roof'],
  ],
  successors: { ring: 'short ring', roof: 'short roof' },
  newest: ['short roof'],
}

/** The clips that are there at once, or else what a plan does */
function after(text: string, there = THERE, facts: Facts = FACTS): string[] {
  const { isArranged, made, clips = [] } = wishOfClips(there, text, facts)!
  if (isArranged) return made!
  return clips.map(({ projectId, becomes, isBack }) =>
    [projectId ?? 'another', isBack ? 'comes back' : becomes].join(' '),
  )
}

test.each([
  ['the ring one back to how it was', ['ring', 'short roof']],
  ['ring was better long. put it back how it was', ['ring', 'short roof']],
  ["Old version back for the ring. The roof one's fine.", ['ring', 'short roof']],
  ['the ring one was better b4, misses the lady in Canada. put it back', ['ring', 'short roof']],
  ['bring back the long roof one with the beam', ['short ring', 'roof']],
  ['ring + roof back to full length', ['ring', 'roof']],
  ['both shortened ones back to what they were', ['ring', 'roof']],
  ['i want the ring back long, and the trumpet one stays binned', ['ring', 'short roof']],
  ['put the ring back how it was, and lose the roof one, everyones heard it', ['ring']],
  [
    'I want to send the one about the beam to my aunt. Could she have it how it was before?',
    ['short ring', 'roof'],
  ],
  [
    'My aunt loved the ring clip, with the roof and all. Can she have it as it was? I still want mine.',
    ['ring', 'short ring', 'short roof'],
  ],
  ['bring the trumpet back', ['trumpet', 'short ring', 'short roof']],
])('%j leaves %j', (text, left) => {
  expect(after(text)).toEqual(left)
})

test('what else is ordered is planned with the clip that comes back', () => {
  expect(after('the ring one back to the long one, and make the roof one square')).toEqual([
    'ring comes back',
    'short roof changed',
    'short ring replaced',
  ])
})

test('a clip that comes back changed stands in its old place', () => {
  const [first] = after('the trumpet one back, and make it square')
  expect(first).toBe('trumpet changed')
})

/** The ring was there upright and wide: the upright one was cut, and the wide one went. */
const SHAPED: Facts = {
  ...FACTS,
  resultsOf: (ids) => ({
    ...FACTS.resultsOf(ids),
    shapes: ids.map((id) => (id === 'trumpet' ? '16:9' : '9:16')),
  }),
  partsOf: (id) => FACTS.partsOf(id === 'trumpet' ? 'ring' : id),
  saidIn: (id) => FACTS.saidIn(id === 'trumpet' ? 'ring' : id),
}
const SHAPES_THERE = { ...THERE, results: SHAPED.resultsOf(SET) }

test.each([
  ['the ring one was better before, can i have the long version again', ['ring', 'short roof']],
  ['bring the wide ring one back', ['trumpet', 'short ring', 'short roof']],
  ['hey where did the wide ring one go?? i want it back', ['trumpet', 'short ring', 'short roof']],
  ['the ring back to how it was, and throw out the roof one', ['ring']],
])('of an upright and a wide clip of one story, %j leaves %j', (text, left) => {
  expect(after(text, SHAPES_THERE, SHAPED)).toEqual(left)
})

test.each([
  ['trumpet', ['trumpet', 'short ring', 'short roof']],
  ['ring', ['ring', 'short roof']],
])('whoever was asked which one they want back, and chooses the %s, gets just that', (id, left) => {
  const { said } = wishOfClips(SHAPES_THERE, 'bring the old one back', SHAPED)!.latest!
  const all = [...SET, ...earlierIn(SHAPES_THERE)]
  const next = wishOfChosenBack({ ...SHAPES_THERE, order: said }, [all.indexOf(id)], SHAPED)
  expect(next?.made).toEqual(left)
})

test('“that one”, before another clip is called back, is the one that came last', () => {
  const text =
    'i need that one wide as well. and the ring one was better before, can i have the long one again?'
  expect(after(text)).toEqual(['ring comes back', 'short roof changed', 'short ring replaced'])
})
