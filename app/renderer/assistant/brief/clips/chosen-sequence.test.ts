/*
 * Checks in which order clips stand once a plan is carried out, and that moving one keeps the rest
 * in line. The helpers build small plans without ids or stories, and orderOf turns such a plan
 * into one line of titles that the tests compare. Each move takes its places from clipsThen of the
 * same plan, since withClipMoved matches the listed standings against that plan. The last tests
 * cover results that nobody knows yet, and a plan whose new order is its only effect.
 */
import { expect, test } from 'vitest'

import {
  doesAnything,
  type ForeseenResult,
  type PlannedClip,
  type Project,
} from '../../../foundation/api/index.ts'
import { withMomentToggled } from './chosen-moments.ts'
import { clipsThen, withClipMoved } from './chosen-sequence.ts'
import { newMomentsOf, type Plan } from './plan-in-step.ts'

/**
 * Serves twice: as the ids of the projects, and as the order of clips before the plan, against
 * which withClipMoved decides whether isOrdered is set.
 */
const PRESENT = ['ring', 'goat', 'hail']
const PROJECTS = Object.fromEntries(
  PRESENT.map((projectId) => {
    return [projectId, { projectId, title: projectId, width: 9, height: 16 } as Project]
  }),
)
/**
 * The title is also the media id, so results with different titles share no footage.
 */
const shown = (title: string, changes: Partial<ForeseenResult> = {}): ForeseenResult => {
  const parts = [{ mediaId: title, startMs: 0, endMs: 900 }]
  return { title, headline: '', score: null, aspect: '9:16', parts, ...changes }
}
const clip = (projectId: string, becomes: PlannedClip['becomes'] = 'kept'): PlannedClip => ({
  projectId,
  becomes,
})
/**
 * Its shape differs from the 9:16 of the plan's format, so that orderOf can tell the new version
 * from the old clip by its capitals.
 */
const square = (projectId: string) => ({ ...clip(projectId, 'changed'), aspect: '1:1' as const })
/**
 * The projectId ties the result to the finished clip that is changed; results without one count as
 * new clips.
 */
const made = (projectId: string) => shown(projectId, { projectId, aspect: '1:1' })

/**
 * outputs follows the number of results, and owl waits among the others for the test that clicks
 * it in.
 */
const plan = (clips: PlannedClip[], ...results: ForeseenResult[]): Plan => ({
  format: { aspect: '9:16' },
  clips,
  results,
  outputs: results.length,
  others: [shown('owl')],
})
const KEPT = PRESENT.map((id) => clip(id))
const [OAR, BEE] = [shown('oar'), shown('bee')]

/** Clips as they stand once that is carried out, square ones in capitals */
const orderOf = (chosen: Plan): string =>
  clipsThen(chosen, PROJECTS)
    .map(({ title, shape }) => (shape === '1:1' ? title.toUpperCase() : title))
    .join(' ')

// The third column is the order before any move. A new clip takes the place of a replaced one, as
// oar does for goat; without such a place it comes last. Old clips that stay beside their new
// versions come before them.
test.each([
  ['further ones', plan(KEPT, OAR, BEE), 'ring goat hail oar bee'],
  [
    'one for another',
    plan([clip('ring'), clip('goat', 'replaced'), clip('hail')], OAR),
    'ring oar hail',
  ],
  [
    'a changed one',
    plan([clip('ring'), square('goat'), clip('hail')], OAR, made('goat')),
    'ring GOAT hail oar',
  ],
  [
    'versions beside the old ones',
    plan(
      [
        { ...square('ring'), isBeside: true },
        { ...square('goat'), isBeside: true },
      ],
      made('ring'),
      made('goat'),
      OAR,
    ),
    'ring goat RING GOAT oar',
  ],
])('with %s, each clip can stand at any place', (_what, original, order) => {
  // The starting order has to hold first, as the loop below applies its moves to these names.
  expect(orderOf(original)).toBe(order)
  const names = order.split(' ')
  const last = names.length - 1
  let chosen = original
  // Each move builds on the one before. The shortest case has three clips, so places 1 and 2 exist
  // in all of them. From “ring oar hail” the moves lead to “hail ring oar”, “hail oar ring”, “oar
  // ring hail” and “oar hail ring”.
  for (const [from, to] of [
    [last, 0],
    [last, last - 1],
    [0, last],
    [1, 2],
  ] as const) {
    chosen = withClipMoved(chosen, clipsThen(chosen, PROJECTS), from, to, PRESENT)
    // The inner splice runs first, so the place to insert at counts in the list without the moved
    // name, just as a clip is meant to end at that index.
    names.splice(to, 0, ...names.splice(from, 1))
    expect(orderOf(chosen)).toBe(names.join(' '))
  }
  // Moving changes the order, not how many clips are made and paid for.
  expect(chosen.outputs).toBe(original.outputs)
})

test('new clips keep their places while others are clicked in and out', () => {
  // The two new entries stand around the finished clips, so the plan starts as “oar ring goat hail
  // bee”.
  const original = plan([{ becomes: 'new' }, ...KEPT, { becomes: 'new' }], OAR, BEE)
  // Looks the moment up in the plan as it is now, because a click moves it between the new ones
  // and the others. The original goes along unchanged through all clicks.
  const clicked = (chosen: Plan, title: string): Plan => {
    const moments = [...newMomentsOf(chosen), ...chosen.others!]
    return withMomentToggled(
      chosen,
      moments.find((each) => each.title === title)!,
      original,
    )!
  }
  const without = clicked(original, 'bee')
  expect(orderOf(without)).toBe('oar ring goat hail')
  // The place at the end that bee has left is taken by owl; oar stays in front.
  expect(orderOf(clicked(without, 'owl'))).toBe('oar ring goat hail owl')
  // With oar gone too, owl must not slip forward into the free place at the front.
  expect(orderOf(clicked(clicked(without, 'owl'), 'oar'))).toBe('ring goat hail owl')
})

test('nobody orders clips that are still looked for', () => {
  // Two outputs are planned without any results, so shownBy has nothing to show for them and
  // clipsThen gives an empty list instead of a partial order.
  const unheard: Plan = { ...plan(KEPT), results: undefined, outputs: 2 }
  expect(clipsThen(unheard, PROJECTS)).toEqual([])
})

test('a plan that is left with another order than before still does that', () => {
  const plain = plan(KEPT)
  // Moves a clip one place towards the front.
  const moved = (chosen: Plan, place: number): Plan =>
    withClipMoved(chosen, clipsThen(chosen, PROJECTS), place, place - 1, PRESENT)
  expect(doesAnything(plain)).toBe(false)
  expect(doesAnything(moved(plain, 2))).toBe(true)
  // Moving place 2 forward twice swaps goat and hail and swaps them back. The order is then that
  // of PRESENT again, so the plan must count as doing nothing.
  expect(doesAnything(moved(moved(plain, 2), 2))).toBe(false)
})
