import { expect, test } from 'vitest'

import type { AgentRun, RunWaitingFor } from '../../../foundation/api/index.ts'
import { runStepsOf } from './run-steps.ts'

const runOf = (status: AgentRun['status'], goal: string, progress: object | null) =>
  ({
    status,
    brief: { goal },
    progress: progress && { stages: [], outputs: [], ...progress },
  }) as unknown as AgentRun

test.for<[AgentRun['status'], RunWaitingFor, object | null, string]>([
  ['WAITING_MEDIA', 'UPLOAD', null, 'upcoming upcoming upcoming upcoming'],
  ['RUNNING', null, null, 'current upcoming upcoming upcoming'],
  ['QUEUED', 'PREPARATION', { stage: 'EDIT' }, 'current upcoming upcoming upcoming'],
  [
    'RUNNING',
    null,
    { stage: 'FIND', stages: [{ stage: 'DELIVER', endedAt: 'then' }] },
    'done current upcoming done',
  ],
])('a %s run waiting for %s with the progress %j', ([status, waitingFor, progress, states]) => {
  const steps = runStepsOf(runOf(status, 'CLIPS', progress), waitingFor)
  expect(steps.map(({ state }) => state).join(' ')).toBe(states)
})

test('a teaser counts moments and clips, an edit only its videos', () => {
  const progress = { stage: 'EDIT', found: 3, outputs: [{ status: 'DONE' }, { status: 'FAILED' }] }
  const countsOf = (goal: string) =>
    runStepsOf(runOf('RUNNING', goal, progress), null).flatMap(({ count }) => count ?? [])

  expect(countsOf('TEASER')).toEqual([
    { kind: 'moments', done: 3, count: 3 },
    { kind: 'clips', done: 1, count: 2 },
  ])
  expect(countsOf('EDIT')).toEqual([{ kind: 'videos', done: 1, count: 2 }])
})
