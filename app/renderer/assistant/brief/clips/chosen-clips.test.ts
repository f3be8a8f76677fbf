import { expect, test } from 'vitest'

import type { AgentBrief, Project } from '../../../foundation/api/index.ts'
import { choosableClips, withClipToggled } from './chosen-clips.ts'

const project = (projectId: string, width: number) => ({ projectId, width, height: 9 }) as Project
const PROJECTS = { a: project('a', 5), b: project('b', 16), c: project('c', 5) }

type Plan = Pick<AgentBrief, 'clips' | 'outputs' | 'format'>
const SQUARE: Plan = {
  outputs: 1,
  format: { aspect: '1:1' },
  clips: [
    { projectId: 'a', becomes: 'changed', isAsLong: true },
    { projectId: 'b', becomes: 'kept' },
    { projectId: 'gone', becomes: 'replaced' },
    { projectId: 'c', becomes: 'kept' },
  ],
}
const SHORTER: Plan = { ...SQUARE, format: { aspect: '9:16' } }
const OTHERS: Plan = {
  outputs: 2,
  format: { aspect: '9:16' },
  clips: [
    { projectId: 'a', becomes: 'replaced' },
    { projectId: 'b', becomes: 'replaced' },
    { projectId: 'c', becomes: 'kept' },
  ],
}
const FEWER: Plan = {
  ...SQUARE,
  clips: [SQUARE.clips![0]!, { projectId: 'b', becomes: 'replaced' }],
}
const BOTH: Plan = {
  ...SQUARE,
  outputs: 2,
  clips: [
    { projectId: 'a', becomes: 'changed', isBeside: true },
    { projectId: 'a', becomes: 'changed', aspect: '16:9', isBeside: true },
    { projectId: 'c', becomes: 'kept' },
  ],
}

test.each([
  ['another one gets the same shape', SQUARE, ['b'], 2, 'changed changed replaced kept'],
  ['another one instead', SQUARE, ['b', 'a'], 1, 'kept changed replaced kept'],
  ['the only one stays in the plan', SQUARE, ['a'], undefined, undefined],
  ['back as it was proposed', OTHERS, ['a', 'a'], 2, 'replaced replaced kept'],
  ['one less is replaced', OTHERS, ['a'], 1, 'kept replaced kept'],
  ['another one gets both shapes', BOTH, ['c'], 4, 'changed changed changed changed'],
  ['two versions of one clip go by one click', BOTH, ['c', 'a'], 2, 'kept changed changed'],
  ['one that was only to go stays, and costs nothing', FEWER, ['b'], 1, 'changed kept'],
])('%s', (_, original, clicks, outputs, ends) => {
  const plan = clicks.reduce<Plan | undefined>(
    (chosen, id) => chosen && withClipToggled(chosen, id, original, PROJECTS),
    original,
  )
  expect(plan?.outputs).toBe(outputs)
  expect(plan?.clips?.map(({ becomes }) => becomes).join(' ')).toBe(ends)
})

test('a clip that only gets another length keeps its own shape', () => {
  const shapeAfter = (plan: Plan) => withClipToggled(plan, 'b', plan, PROJECTS)!.clips![1]!.aspect
  expect([shapeAfter(SHORTER), shapeAfter(SQUARE)]).toEqual(['16:9', undefined])
})

test('there is nothing to choose where a plan only adds clips', () => {
  const clips: Plan['clips'] = [{ projectId: 'a', becomes: 'kept' }, { becomes: 'new' }]
  expect(choosableClips({ clips }, PROJECTS)).toEqual([])
  expect(choosableClips(SQUARE, PROJECTS)).toEqual([PROJECTS.a, PROJECTS.b, PROJECTS.c])
  expect(choosableClips(BOTH, PROJECTS)).toEqual([PROJECTS.a, PROJECTS.c])
})
