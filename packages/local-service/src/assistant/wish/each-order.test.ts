import { expect, test } from 'vitest'

import { clipsThat } from '../../runs/brief.ts'
import { withNewBeside } from './each-order.ts'
import type { Facts } from './facts.ts'
import { clipsShowing } from './testing/clips-showing.ts'
import { BAKERS_AND_MORE, finishedClips } from './testing/finished-clips.ts'
import { withText } from './text-wish.ts'
import type { Wish } from './wish.ts'

const { made: there, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })

/** What becomes of each clip, with the shape that it gets */
function after(text: string): string[] {
  const { clips = [], aspect } = withText(there, text, facts)
  return clips.map(({ projectId = 'another', becomes, aspect: own = aspect }) =>
    becomes === 'kept' || becomes === 'replaced'
      ? `${projectId} ${becomes}`
      : `${projectId} ${becomes} ${own}`,
  )
}

test.each([
  [
    'the ring one wide, and one more, square',
    ['ring changed 16:9', 'roof kept', 'trumpet kept', 'another new 1:1'],
  ],
  [
    'the ring one square, and the roof one wide',
    ['ring changed 1:1', 'roof changed 16:9', 'trumpet kept'],
  ],
  [
    "I need all three in square now, but please without the roof's sentence about the beam.",
    ['ring changed 1:1', 'roof changed 1:1', 'trumpet changed 1:1'],
  ],
  [
    'drop the roof one, and the trumpet wide',
    ['ring kept', 'roof replaced', 'trumpet changed 16:9'],
  ],
])('%j does to each clip only what is said of it', (text, clips) => {
  expect(after(text).toSorted()).toEqual(clips.toSorted())
})

test('a clip that gets the shape back which it had takes the place of the one that is there', () => {
  const set = ['wide ring', 'roof', 'trumpet']
  const showing = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8], 'wide ring': [0, 3] })
  const shaped: Facts = {
    ...showing.facts,
    resultsOf: (ids) => ({
      ...showing.facts.resultsOf(ids),
      shapes: ids.map((id) => (id.startsWith('wide') ? '16:9' : '9:16')),
    }),
  }
  const wide: Wish = {
    ...showing.made,
    made: set,
    results: shaped.resultsOf(set),
    sets: [['ring', 'roof', 'trumpet']],
    successors: { ring: 'wide ring' },
  }
  const { made } = withText(wide, 'the trumpet can go. the ring upright', shaped)
  expect(made).toEqual(['ring', 'roof'])
})

const SIGN = 'without “We put a sign in the window.” and “The sign is in a drawer now.”'

test.each([
  ['ring: leave out the bit about the sign, and i want that one wide too. the roof square', SIGN],
  ['The ring one without the sign. And a wide version of it, too. The roof one square.', SIGN],
  ['the ring also wide, and take the sign out of the upright one', undefined],
])('%j leaves no old ring one, and makes the wide one of what is left of it', (text, ofWide) => {
  const { clips = [], aspect } = withText(there, text, facts)
  const rings = clips.filter(({ projectId }) => projectId === 'ring')
  expect(
    rings.map(({ aspect: own = aspect, cut, isBeside }) => [own, cut?.told, isBeside]),
  ).toEqual([
    ['9:16', SIGN, undefined],
    ['16:9', ofWide, undefined],
  ])
})

test('of new clips that are wanted in another shape, too, each shows its own story in both', () => {
  const told = (title: string) => ({ mediaId: 'film', startMs: 0, endMs: 1, title, score: null })
  const plan: Wish = {
    request: '',
    links: [],
    aspect: '9:16',
    clips: [{ becomes: 'new', aspect: '16:9' }, { becomes: 'new' }],
    shows: [told('goat'), told('kettle')],
  }
  const { clips, count, shows } = withNewBeside(plan, '16:9')
  const shown = clips!.map(({ aspect }, at) => [shows![at]!.title, aspect])
  expect([count, shown]).toEqual([
    3,
    [
      ['goat', '16:9'],
      ['kettle', undefined],
      ['kettle', '16:9'],
    ],
  ])
})

test('an order that a message repeats a hundred times is carried out once, and soon', () => {
  expect(after('make the ring one wide. '.repeat(100))).toEqual([
    'ring changed 16:9',
    'roof kept',
    'trumpet kept',
  ])
})

test('what comes in the place of a clip that goes takes no other one out that is mentioned between', () => {
  const { made, facts } = finishedClips(BAKERS_AND_MORE)
  const text =
    'the goat one has to go though, aunt Ines drove through the snow last week, can we have one about the trumpet in its place?'
  const { clips = [] } = withText(made, text, facts)
  expect(clipsThat({ clips }, 'replaced')).toEqual(['goat'])
  expect(clips.filter(({ becomes }) => becomes === 'new')).toHaveLength(1)
})
