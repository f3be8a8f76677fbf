import { expect, test } from 'vitest'

import { arranged } from './clip-set/arranged.ts'
import { withEveryOrder } from './every-order.ts'
import { changedWish } from './message/changed-wish.ts'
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

test('what is made beside a clip that came back at once is a plan with both, and no longer told as left', () => {
  const text = 'bring the trumpet back. and the ring one square'
  const set = ['ring', 'roof', 'trumpet']
  const latest = {
    ...changedWish(THERE, text, FACTS).latest!,
    acts: ['tool' as const],
    undone: ['and the ring one square'],
  }
  const next = withEveryOrder(
    THERE,
    { ...arranged(THERE, set, FACTS), latest },
    text,
    FACTS,
    (...said) => withText(...said, FACTS),
  )
  expect(next.clips).toContainEqual({ projectId: 'trumpet', becomes: 'kept', isBack: true })
  expect(next.latest).toMatchObject({ acts: ['change'], undone: [] })
})

test.each([
  ['another story', 200_000, 2],
  ['the same', 100_000, 1],
])(
  'a new clip that a message orders last comes beside the first only if it tells another story: %s',
  (_, startMs, count) => {
    const text = 'the van story, but start with the name on it, and one about the oven'
    const planOf = (at: number): Wish => ({
      ...THERE,
      isDone: undefined,
      before: THERE,
      open: 'changed',
      clips: [
        ...SET.map((projectId) => ({ projectId, becomes: 'kept' as const })),
        { becomes: 'new' },
      ],
      count: 1,
      shows: [{ mediaId: 'film', startMs: at, endMs: at + 20_000, title: '', score: null }],
      latest: changedWish(THERE, text, FACTS).latest,
    })
    const asked: string[] = []
    const next = withEveryOrder(THERE, planOf(100_000), text, FACTS, (_there, order) => {
      asked.push(order)
      return planOf(startMs)
    })
    expect(asked).toEqual([expect.stringContaining('the oven')])
    expect(next.shows).toHaveLength(count)
    expect(next.latest!.undone ?? []).toEqual([])
  },
)
