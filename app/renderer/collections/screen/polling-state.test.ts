import { expect, test } from 'vitest'

import { testProject } from '../../features/collection-results/testing/test-projects.ts'
import type { CollectionSummary } from '../../foundation/api/index.ts'
import { collectionPollingState } from './polling-state.ts'

const NOW = Date.parse('2026-05-01T12:00:00Z')
const unpictured = (modifiedAt: string) => ({ thumbnailPreview: null, modifiedAt })

test('a finished collection that a run adds to is active', () => {
  const collection = { status: 'COMPLETED', activeRunId: 'run' } as CollectionSummary
  expect(collectionPollingState(collection)).toBe('active')
})

test.for([
  ['COMPLETED', {}, 'idle'],
  ['BUILDING', {}, 'active'],
  ['COMPLETED', { status: 'RENDERING' }, 'active'],
  ['FAILED', { status: 'FAILED' }, 'idle'],
  ['COMPLETED', unpictured('2026-05-01T11:55:01Z'), 'active'],
  ['COMPLETED', unpictured('2026-05-01T11:55:00Z'), 'idle'],
  ['COMPLETED', unpictured('never'), 'idle'],
] as const)('a %s collection with a project of %o is %s', ([status, project, state]) => {
  const collection = { status } as CollectionSummary
  expect(collectionPollingState(collection, [testProject('a', project)], NOW)).toBe(state)
})
