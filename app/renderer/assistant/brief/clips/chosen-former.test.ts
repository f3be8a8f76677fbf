import { expect, test } from 'vitest'

import type { AgentBrief, Project } from '../../../foundation/api/index.ts'
import { formerClips, withFormerToggled } from './chosen-former.ts'

/** The goat was taken out, the ring was made square, and the hail has been deleted since. */
const SETS = [
  ['ring', 'goat', 'owl', 'hail'],
  ['square', 'goat', 'owl'],
  ['square', 'owl'],
]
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
  const listedIn = (plan: typeof PLAN) =>
    formerClips(plan, SETS, PROJECTS).map(({ projectId }) => projectId)
  expect(listedIn(PLAN)).toEqual(['goat', 'ring'])
  expect(
    listedIn({ ...PLAN, clips: [{ projectId: 'goat', becomes: 'kept', isBack: true }] }),
  ).toEqual(['ring'])
  expect(listedIn({ ...PLAN, goal: 'EDIT' })).toEqual([])
})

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
