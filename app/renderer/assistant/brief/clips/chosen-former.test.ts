/*
 * Brings back clips from earlier sets of a project and checks where they land in a plan and what
 * another shape of them costs. The sets run from the oldest to the latest, and both the list of
 * former clips and the place of one that returns come from them. The last test follows one clip
 * from its return through several shapes to its own again.
 */
import { expect, test } from 'vitest'

import type { AgentBrief, ForeseenResult, Project } from '../../../foundation/api/index.ts'
import { withoutIdleClips } from './chosen-clips.ts'
import { formerClips, withFormerShaped, withFormerToggled } from './chosen-former.ts'
import { withShapeOfAll } from './chosen-shapes.ts'
import type { Plan } from './plan-in-step.ts'

/** The goat was taken out, the ring was made square, and the hail has been deleted since. */
const SETS = [
  ['ring', 'goat', 'owl', 'hail'],
  ['square', 'goat', 'owl'],
  ['square', 'owl'],
]
/**
 * The hail has no entry, which keeps it out of the list though the first set names it.
 */
const PROJECTS = Object.fromEntries(
  ['ring', 'goat', 'owl', 'square'].map((projectId) => [projectId, { projectId } as Project]),
)
const PLAN: Pick<AgentBrief, 'goal' | 'clips'> = {
  goal: 'CLIPS',
  clips: [
    { projectId: 'square', becomes: 'kept' },
    { projectId: 'owl', becomes: 'kept' },
    { becomes: 'new' },
  ],
}
const idsOf = ({ clips = [] }: typeof PLAN) =>
  clips.map(({ projectId = 'new' }) => projectId).join(' ')

test('a plan of clips lists those from before that it leaves away, the latest first', () => {
  // The goat was last in the second set and the ring only in the first, so the goat comes first.
  const listedIn = (plan: typeof PLAN) =>
    formerClips(plan, SETS, PROJECTS).map(({ projectId }) => projectId)
  expect(listedIn(PLAN)).toEqual(['goat', 'ring'])
  expect(
    listedIn({ ...PLAN, clips: [{ projectId: 'goat', becomes: 'kept', isBack: true }] }),
  ).toEqual(['ring'])
  expect(listedIn({ ...PLAN, goal: 'EDIT' })).toEqual([])
})

// A clip returns to its place in the set that had it: the goat between square and owl, the ring
// before them. A second click takes it out again.
test.each([
  [['goat'], 'square goat owl new'],
  [['ring'], 'ring square owl new'],
  [['ring', 'goat'], 'ring square goat owl new'],
  [['ring', 'goat', 'ring'], 'square goat owl new'],
])('after clicks on %j, these are there: %s', (clicked, ids) => {
  const chosen = clicked.reduce((plan, id) => withFormerToggled(plan, id, SETS), PLAN)
  expect(idsOf(chosen)).toBe(ids)
})

test('a clip comes back by a plan that names none', () => {
  const back = withFormerToggled({ goal: 'CLIPS' } as typeof PLAN, 'goat', SETS)
  expect(back.clips).toEqual([{ projectId: 'goat', becomes: 'kept', isBack: true }])
})

test('a clip comes back in another shape for the price of a new one, and in its own for nothing', () => {
  const story = { sentences: [{ text: 'So.', startMs: 0, endMs: 0, isSaid: true, wasSaid: true }] }
  const goat = { id: '7', projectId: 'goat', title: 'Goat', aspect: '9:16', parts: [], story }
  // Its shape and its length of 0 ms agree with the story, so in 9:16 it counts as the finished
  // clip.
  const projects = { goat: { projectId: 'goat', width: 9, height: 16, durationMs: 0 } as Project }
  const proposed: Plan = {
    clips: PLAN.clips,
    format: { aspect: '16:9' },
    outputs: 1,
    results: [],
    further: [{ ...goat, headline: '', score: null } as ForeseenResult],
  }
  const back = withFormerToggled(proposed, 'goat', SETS)
  const shaped = (plan: Plan, shape: '9:16' | '1:1' | '16:9') =>
    withFormerShaped(plan, 'goat', shape, proposed, projects)!
  const square = shaped(back, '1:1')
  expect(square).toMatchObject({
    outputs: 2,
    clips: [{}, { projectId: 'goat', becomes: 'changed', aspect: '1:1', isAsLong: true }, {}, {}],
    results: [{ id: '7', aspect: '1:1' }],
  })
  expect(shaped(square, '16:9').results).toMatchObject([{ id: '7', aspect: '16:9' }])
  // In its own shape it is merely kept, so the output and the result it had cost are gone again.
  expect(shaped(square, '9:16')).toMatchObject({ outputs: 1, clips: back.clips, results: [] })
  // One shape for all may be its own.
  const all = withShapeOfAll(square, '9:16', proposed, projects)
  // The shape for all leaves the goat among the clips to be made, and withoutIdleClips then finds
  // it unchanged and gives its output back.
  expect(withoutIdleClips(all, proposed, projects)).toMatchObject({ outputs: 1, clips: back.clips })
  // Without its entry in further nobody knows what the goat shows, so it can't get another shape.
  expect(
    withFormerShaped({ ...back, further: [] }, 'goat', '1:1', proposed, projects),
  ).toBeUndefined()
})
