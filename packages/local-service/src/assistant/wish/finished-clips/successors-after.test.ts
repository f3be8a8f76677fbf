/*
 * Checks that when two changed clips share one project id, the id maps to the title given at the
 * earlier position, with titles matched to clips by index.
 */
import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../runs/brief.ts'
import { successorsAfter } from './clips-there.ts'

const changed = (projectId: string, aspect: PlannedClip['aspect']): PlannedClip => ({
  projectId,
  becomes: 'changed',
  aspect,
})

test('of two versions that are made of a clip at once, the first one comes in its place', () => {
  const clips = [changed('ring', '9:16'), changed('ring', '16:9'), changed('roof', '9:16')]
  expect(successorsAfter({ clips }, ['upright ring', 'wide ring', 'short roof'])).toEqual({
    ring: 'upright ring',
    roof: 'short roof',
  })
})
