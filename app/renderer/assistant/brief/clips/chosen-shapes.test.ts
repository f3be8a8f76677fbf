/*
 * Checks that clips are made in the shapes chosen for them, through any mix of choosing shapes and
 * clicking clips in and out. Most cases are written as a short text of clicks, which planAfter
 * applies one by one to a plan, with the first plan passed along as the original. The outcome is
 * compared twice: by the results that the card shows, and by the aspects in the planned clips that
 * the run goes by. The last two tests look at old clips beside new versions, and at versions that
 * stand apart.
 */
import { expect, test } from 'vitest'

import {
  type Aspect,
  type ForeseenResult,
  inShapes,
  type PlannedClip,
  type Project,
  withOldClips,
} from '../../../foundation/api/index.ts'
import { withClipToggled } from './chosen-clips.ts'
import { withMomentToggled } from './chosen-moments.ts'
import { clipsMadeBy, withShapeOfAll, withShapesChosen } from './chosen-shapes.ts'
import type { Plan } from './plan-in-step.ts'

/**
 * The id is title and film name as well, so that clicks and expectations can name a clip by it
 * alone.
 */
const result = (id: string, changes: Partial<ForeseenResult> = {}): ForeseenResult => {
  const parts = [{ mediaId: `film of ${id}`, startMs: 0, endMs: 9_000 }]
  return { id, title: id, headline: '', score: null, aspect: '9:16', parts, ...changes }
}
const format = { aspect: '9:16' } as const
/**
 * Has no list of clips at all, so shapes can come only from the results and the format.
 */
const NEW: Plan = { format, outputs: 2, results: [result('1'), result('2')], others: [result('3')] }
/**
 * Nothing is planned and all three moments wait, to see whether a shape chosen for all also
 * reaches what comes in afterwards.
 */
const NONE: Plan = {
  ...NEW,
  outputs: 0,
  results: [],
  others: ['1', '2', '3'].map((id) => result(id)),
}
/**
 * One clip is changed, one stays, and two are new. The results follow the changed and new clips in
 * order; what would be made of b waits in joining until b is clicked in. Only the second new one
 * has a shape of its own, the others take 9:16 from the format.
 */
const FINISHED: Plan = {
  ...NEW,
  outputs: 3,
  clips: [
    { projectId: 'a', becomes: 'changed' },
    { projectId: 'b', becomes: 'kept' },
    { becomes: 'new' },
    { becomes: 'new', aspect: '1:1' },
  ],
  results: [result('a', { projectId: 'a' }), result('1'), result('2', { aspect: '1:1' })],
  joining: [result('b', { projectId: 'b' })],
}
/**
 * Both old clips measure 9 by 16, which makes upright their own shape.
 */
const PROJECTS = Object.fromEntries(
  ['a', 'b'].map((projectId) => [projectId, { projectId, width: 9, height: 16 } as Project]),
)

const SHAPES: Record<string, Aspect> = { upright: '9:16', wide: '16:9', square: '1:1' }

/** Clicks by the name of a clip, or a name with its new shapes */
function planAfter(original: Plan, clicks: string): Plan {
  // “1 wide+square” gives the id 1 and the shapes 16:9 and 1:1. A bare “1” has no shapes and
  // clicks the clip in or out.
  return clicks.split(', ').reduce<Plan>((plan, click) => {
    const [id = '', named] = click.split(' ')
    const shapes = named?.split('+').map((shape) => SHAPES[shape]!)
    // Has to come before the search by id, as “all” names no clip.
    if (shapes && id === 'all') return withShapeOfAll(plan, shapes[0]!, original, PROJECTS)
    // A clip is found by the id of its first version. Further ones have ids such as “1+2”, so the
    // plain id stands for all versions together.
    const versions = clipsMadeBy(plan).find(([first]) => first.id === id)
    if (shapes) return withShapesChosen(plan, versions!, shapes, original, PROJECTS)!
    // Finds nothing for a finished clip that waits in joining; the next line handles those by
    // their id and doesn't use it.
    const listed = [...plan.results!, ...(plan.others ?? [])].find((each) => each.id === id)!
    if (id in PROJECTS) return withClipToggled(plan, id, original, PROJECTS)!
    return withMomentToggled(plan, listed, original)!
  }, original)
}

// The last column lists id and shape of each result, finished clips first. Choosing fewer shapes
// drops the further versions, so “1 wide+square, 1 square” ends with one clip called 1. A clip
// that goes and comes back must bring its chosen shapes along, and after “all wide” so must
// moments that were not yet planned.
test.each<[string, Plan, string, string]>([
  ['a new one', NEW, '1 wide', '1 16:9, 2 9:16'],
  ['a new one and back', NEW, '1 wide, 1 upright', '1 9:16, 2 9:16'],
  ['a new one, and another one comes', NEW, '1 wide, 3', '1 16:9, 2 9:16, 3 9:16'],
  ['a new one that goes and comes back', NEW, '1 wide, 1, 1', '1 16:9, 2 9:16'],
  ['a finished one', FINISHED, 'a square', 'a 1:1, 1 9:16, 2 1:1'],
  ['one that has joined', FINISHED, 'b, b wide, 2 wide', 'a 9:16, b 16:9, 1 9:16, 2 16:9'],
  [
    'a finished one that leaves the change and joins it',
    FINISHED,
    'a square, a, a',
    'a 1:1, 1 9:16, 2 1:1',
  ],
  [
    'one that has joined, left and joined again',
    FINISHED,
    'b, b wide, b, b',
    'a 9:16, b 16:9, 1 9:16, 2 1:1',
  ],
  ['a new one twice', NEW, '1 wide+square', '1 16:9, 1+2 1:1, 2 9:16'],
  ['one of two versions', NEW, '1 wide+square, 1 square', '1 1:1, 2 9:16'],
  [
    'a new one twice that goes and comes back',
    NEW,
    '1 upright+wide, 1, 3, 1',
    '1 9:16, 1+2 16:9, 2 9:16, 3 9:16',
  ],
  ['a finished one, and as it is', FINISHED, 'a upright+wide', 'a 9:16, a+2 16:9, 1 9:16, 2 1:1'],
  [
    'one that leaves with two versions',
    FINISHED,
    'a upright+wide, a, a',
    'a 9:16, a+2 16:9, 1 9:16, 2 1:1',
  ],
  ['all of them', FINISHED, 'a upright+wide, 1 upright+square, all wide', 'a 16:9, 1 16:9, 2 16:9'],
  ['all of them, and what comes in', NEW, 'all wide, 3', '1 16:9, 2 16:9, 3 16:9'],
  ['all of them, and what comes in for one', NEW, 'all wide, 1, 3', '2 16:9, 3 16:9'],
  [
    'all that comes in where nothing was planned',
    NONE,
    '1, 2, all wide, 3',
    '1 16:9, 2 16:9, 3 16:9',
  ],
  ['all of them, and a finished one', FINISHED, 'all square, b', 'a 1:1, b 1:1, 1 1:1, 2 1:1'],
  [
    'all, one of them, and what comes in',
    NEW,
    'all wide, 1 square, 1, 1, 3',
    '1 1:1, 2 16:9, 3 16:9',
  ],
  ['all of them twice', NEW, 'all wide, all upright, 3', '1 9:16, 2 9:16, 3 9:16'],
])('%s is made in the shape that was chosen', (_, original, clicks, shapes) => {
  const { clips = [], results = [], outputs } = planAfter(original, clicks)
  // Kept clips make nothing and have no result, so they would shift the pairs compared below.
  const looks = clips.filter(({ becomes }) => becomes !== 'kept')
  // Puts results of finished clips first. The sort is stable, so the order within both groups
  // stays as the plan has it.
  const told = results.toSorted((one, other) => Number(!one.projectId) - Number(!other.projectId))
  expect(told.map(({ id, aspect }) => `${id} ${aspect}`).join(', ')).toBe(shapes)
  expect(outputs).toBe(told.length)
  // What the run makes of it
  expect(told.map((_each, at) => looks[at]?.aspect ?? format.aspect)).toEqual(
    told.map(({ aspect }) => aspect),
  )
})

test('the old clip gives way to a version in its own shape, and stays beside others', () => {
  // The old clip is upright and its new version wide, so at first both stay.
  const wide = { projectId: 'a', becomes: 'changed', aspect: '16:9', isBeside: true } as const
  const results = [result('a', { projectId: 'a', aspect: '16:9' })]
  const plan: Plan = { format, outputs: 1, clips: [wide], results }
  // Adding an upright version makes the old clip superfluous, so neither entry is beside it any
  // longer.
  const both = planAfter(plan, 'a wide+upright')
  expect(both.clips!.map(({ isBeside = false }) => isBeside)).toEqual([false, false])
  // Without the upright version the old clip is back, and the entry equals the first one exactly.
  expect(planAfter(plan, 'a wide+upright, a wide').clips).toEqual([wide])
  // Who has said that it stays keeps it.
  const staying = withOldClips(both, true, plan)
  const [versions] = clipsMadeBy(staying)
  // Upright is among the shapes here too, yet isBeside holds, because staying was asked for
  // outright and not just derived from the shapes.
  const square = withShapesChosen(staying, versions!, ['9:16', '1:1'], plan, PROJECTS)!
  expect(square.clips!.map(({ isBeside = false }) => isBeside)).toEqual([true, true])
})

test('versions that somebody has moved apart stay where they are', () => {
  // Gives the clip 1 in 9:16 and its further version, 1+2, in 16:9.
  const [first, further] = inShapes([result('1')], ['9:16', '16:9'])
  const clips = ['16:9', '9:16', '9:16'].map(
    (aspect) => ({ becomes: 'new', aspect }) as PlannedClip,
  )
  // Clip 2 stands between the two versions, and the further one comes first. The shapes of the
  // three entries follow the same order as the results.
  const plan: Plan = { ...NEW, outputs: 3, clips, results: [further!, result('2'), first!] }
  const shapesAfter = (clicks: string) =>
    planAfter(plan, clicks).results!.map(({ id, aspect }) => `${id} ${aspect}`)
  // Versions are matched by key and not by where they stand: square replaces the first shape at
  // the end, wide remains in front.
  expect(shapesAfter('1 square+wide')).toEqual(['1+2 16:9', '2 9:16', '1 1:1'])
  // With one shape left, the further version drops out of its place and the first one keeps its
  // own.
  expect(shapesAfter('1 square')).toEqual(['2 9:16', '1 1:1'])
  // Clicking 2 out and in again must bring it back between the two versions.
  expect(shapesAfter('2, 2')).toEqual(['1+2 16:9', '2 9:16', '1 9:16'])
})
