import { expect, test } from 'vitest'

import type { StoredProject } from '../../../projects/stored-project.ts'
import type { Brief, PlannedClip } from '../../../runs/brief.ts'
import { withReturning } from './brief-writing.ts'

test('a clip that went before comes back where a plan keeps it, and does not go twice', () => {
  const own = [
    { projectId: 'there' },
    { projectId: 'old', isEarlier: true },
    { projectId: 'older', isEarlier: true },
  ] as StoredProject[]
  const clips: PlannedClip[] = [
    { projectId: 'there', becomes: 'replaced' },
    { projectId: 'old', becomes: 'kept' },
    { projectId: 'older', becomes: 'replaced' },
    { becomes: 'new' },
  ]
  expect(withReturning({ clips } as Brief, own).clips).toEqual([
    { projectId: 'there', becomes: 'replaced' },
    { projectId: 'old', becomes: 'kept', isBack: true },
    { becomes: 'new' },
  ])
})
