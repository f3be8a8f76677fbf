import { expect, test } from 'vitest'

import { madeAfter } from './clips-standing.ts'

const kept = (projectId: string) => ({ projectId, becomes: 'kept' as const })
const changed = (projectId: string) => ({ projectId, becomes: 'changed' as const })
const beside = (projectId: string) => ({ ...changed(projectId), isBeside: true })
const gone = (projectId: string) => ({ projectId, becomes: 'replaced' as const })
const NEW = { becomes: 'new' as const }

test.each([
  ['what comes for one that goes', [kept('ring'), gone('goat'), kept('hail')], 1, 'ring 1 hail'],
  ['a further one', [changed('ring'), kept('goat')], 2, '1 goat 2'],
  ['a new one that comes first', [NEW, kept('ring'), changed('goat')], 2, '1 ring 2'],
  ['new ones around a changed one', [NEW, changed('ring'), NEW], 3, '1 2 3'],
  ['a version beside the old one', [beside('ring'), kept('goat')], 2, 'ring goat 1 2'],
  ['the same before a new one', [beside('ring'), kept('goat'), NEW], 2, 'ring goat 1 2'],
])('%s stands where the plan has it', (_what, clips, count, standing) => {
  const results = Array.from({ length: count }, (_, at) => `${at + 1}`)
  expect(madeAfter(clips, results).join(' ')).toBe(standing)
})
