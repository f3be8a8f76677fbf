/*
 * Checks what a wish about single sentences does to the clips of a plan: taking one out, leaving
 * one out of a new join, shortening one story, or bringing back what was left out. The plan has
 * three finished clips, and the third joins the stories of the first two. Texts go through
 * withText, and the results are compared by how many sentences each story keeps, in the order
 * shown.
 */
import { clipsJoinedIn } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { ShownPart } from '../../../runs/record/taken.ts'
import type { Facts } from '../facts.ts'
import { clipsShowing, within } from '../testing/clips-showing.ts'
import { SENTENCE_MS } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

/**
 * Both ends of a range count: the ring has four sentences and the roof three, so the joined clip
 * uncut would read “3 4”, roof first.
 */
const { made, facts: known } = clipsShowing({ ring: [0, 3], roof: [4, 6], together: [0, 6] })
/** The last one shows the roof, and then the ring. */
const shownIn = (id: string): ShownPart[] =>
  id === 'together'
    ? [...known.partsOf('roof'), { ...known.partsOf('ring')[0]!, isJoint: true }]
    : known.partsOf(id)
const FACTS: Facts = { ...known, shownIn, partsOf: shownIn }
/**
 * The text that says just “it” relies on this: the joined clip is the one expected to change.
 */
const THERE = { ...made, newest: ['together'] }

/** What each clip of a plan becomes, with how much is said of each that it shows */
const after = (text: string): string[] =>
  (withText(THERE, text, FACTS).clips ?? []).map(({ projectId, becomes, cut }) => {
    // All parts of one story are counted together. A clip without a cut adds no number, hence a
    // bare “ring kept”.
    const said = clipsJoinedIn(cut?.parts ?? []).map((own) => own.flatMap(within).length)
    return [projectId, becomes, ...said].join(' ')
  })

// The sign is spoken of in the ring, so 4 becomes 3 there; the beam belongs to the roof, so 3
// becomes 2.
test.each([
  ['take the sentence with the sign in the window out of clip 3', '3 3'],
  ['Please leave the sentence “The beam underneath was like cake” out of clip 3.', '2 4'],
  ['I like it. Please take the sentence about the beam out of it.', '2 4'],
])('%j leaves all else of the clips that were put together', (text, left) => {
  expect(after(text)).toEqual(['ring kept', 'roof kept', `together changed ${left}`])
})

// Clip 3 shows the beam sentence too, but must stay as it is, even where the text first praises
// the long one.
test.each([
  'take the sentence about the beam out of clip 2',
  'the long one is lovely. And take the sentence about the beam out of clip 2',
])('%j cuts a single clip', (text) => {
  expect(after(text)).toEqual(['ring kept', 'roof changed 2', 'together kept'])
})

// Here the ring comes first, as clip 1, so “4 2” is a whole ring and a roof without its beam.
test.each([
  ['join clips 1 and 2, without the sentence with the sign in the window', '3 3'],
  [
    'put clip 1 and clip 2 in one longer video, wide. Leave out the sentence about the beam.',
    '4 2',
  ],
])('%j leaves it out of what is put together, and of nothing else', (text, left) => {
  const { clips = [] } = withText(THERE, text, FACTS)
  // A second clip that is not kept would land in other, which has to be undefined.
  const [joined, other] = clips.filter(({ becomes }) => becomes !== 'kept')
  const said = joined!.joins!.map(({ parts }) => parts.flatMap(within).length)
  expect([said.join(' '), other]).toEqual([left, undefined])
})

// Half of the ring's four sentences are left. The second text also moves the ring to the front,
// which turns “3 2” into “2 3”.
test.each([
  ['make the ring half shorter in the long one', '3 2'],
  ['the ring part shorter, and the ring first', '2 3'],
])('%j leaves the other story as long as it is', (text, left) => {
  expect(after(text)).toEqual(['ring kept', 'roof kept', `together changed ${left}`])
})

/** The last one shows the roof, and then only how the story of the ring begins. */
const shownLess = (id: string): ShownPart[] => {
  const [ring] = known.partsOf('ring') as [ShownPart]
  // Two of the ring's four sentences are left, counted from its start.
  const begun = { ...ring, endMs: ring.startMs + 2 * SENTENCE_MS, isJoint: true as const }
  return id === 'together' ? [...known.partsOf('roof'), begun] : known.partsOf(id)
}
const OF_LESS: Facts = { ...known, shownIn: shownLess, partsOf: shownLess }

// In full, the ring goes from 2 back to 4. Adding just the last sentence gives 3, so the one
// before it stays out.
test.each([
  ['the ring story in full in the long one', 4],
  ['clip 3: the ring part w all its sentences', 4],
  ['please take the stories of the long one complete, every sentence', 4],
  ['add the last sentence of the ring to the long one', 3],
])('%j brings back what the long one left out', (text, count) => {
  const { clips = [] } = withText(THERE, text, OF_LESS)
  const [roof, ring] = clipsJoinedIn(clips.at(-1)!.cut?.parts ?? [])
  expect([roof!.flatMap(within).length, ring!.flatMap(within).length]).toEqual([3, count])
})
