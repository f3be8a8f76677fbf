import { expect, test } from 'vitest'

import { clipsShowing } from './testing/clips-showing.ts'
import { withText } from './text-wish.ts'
import type { Wish } from './wish.ts'

const { made: MADE, facts: FACTS } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })
const SET = ['ring', 'roof']
/** The trumpet went. */
const THERE: Wish = {
  ...MADE,
  made: SET,
  results: FACTS.resultsOf(SET),
  sets: [['ring', 'roof', 'trumpet']],
  newest: [],
}

/** What becomes of each clip */
function after(text: string, there: Wish = THERE): string[] {
  const { isArranged, made, clips = [] } = withText(there, text, FACTS)
  if (isArranged) return made!
  return clips.map(({ projectId = 'another', becomes }) => `${projectId} ${becomes}`)
}

test.each([
  ['no, leave it in. the roof one can go instead', ['ring', 'trumpet']],
  ['the roof one is boring. i want the trumpet back in its place', ['ring', 'trumpet']],
  ['nah the roof was a mistake, gimme the trumpet back for it', ['ring', 'trumpet']],
])('%j leaves %j', (text, set) => {
  expect(after(text).toSorted()).toEqual(set)
})

test('what a message orders of one clip is not lost beside what it orders of another', () => {
  const all = ['ring', 'roof', 'trumpet']
  const there = { ...MADE, made: all, results: FACTS.resultsOf(all) }
  const plan = after(
    'drop the roof one. and what about a square ring, keep the upright one too',
    there,
  )
  expect(plan).toContain('roof replaced')
  expect(plan).toContain('ring changed')
  expect(after('make the ring one square. and can the trumpet go first?', there)[0]).toBe(
    'trumpet kept',
  )
  expect(after('the ring one square, and 2 more', there)).toEqual([
    'ring changed',
    'roof kept',
    'trumpet kept',
    'another new',
    'another new',
  ])
})

test('clips that a plan puts in another order are nobody’s to order by hand', () => {
  const { clips, latest } = withText(THERE, 'put the roof one first. and then i need 2 more', FACTS)
  expect(clips!.map(({ projectId }) => projectId)).toEqual(['roof', 'ring', undefined, undefined])
  expect(latest!.said.subjects).not.toContain('sequence')
})

test('a clip that comes back waits for what is made beside it', () => {
  expect(after('bring the trumpet back. and the ring one square').toSorted()).toEqual([
    'ring changed',
    'roof kept',
    'trumpet kept',
  ])
})

test('an order within a clip is known beside a title, and the next message is read after both', () => {
  const text = 'in the ring one the punchline first, and call the roof one "Salt"'
  const wish = withText({ ...THERE, latest: undefined }, text, FACTS)
  expect(wish.titled?.titles).toEqual([{ projectId: 'roof', title: 'Salt' }])
  expect(wish.latest).toMatchObject({ acts: ['tool'], besideOrderWithin: expect.any(String) })
  expect(after('the trumpet back', wish)).toContain('trumpet')
  expect(withText(wish, 'the punchline first', FACTS).titled).toBeUndefined()
})
