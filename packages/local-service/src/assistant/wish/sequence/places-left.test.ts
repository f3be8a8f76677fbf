/*
 * Checks whether new clips take the place of a replaced one or come behind those that stay.
 */
import { standingAfter } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../runs/brief.ts'
import type { Wish } from '../wish.ts'
import { withPlacesLeft } from './places-left.ts'

const THERE: Wish = { request: '', links: [], isDone: true }
const CLIPS: PlannedClip[] = [
  { projectId: 'goat', becomes: 'replaced' },
  { projectId: 'hail', becomes: 'kept' },
]

// Numbers count the new clips from 0. One new clip for one replaced takes its place; two are more
// than that, so the goat is out and both follow the hail.
test.each([
  ['give me another one for the goat', 1, [0, 'hail']],
  ['two more please, and I no longer need the goat', 2, ['hail', 0, 1]],
  ['replace the goat with the ring, and one more about money', 2, [0, 'hail', 1]],
])('after “%s” all clips stand like this: %2$j', (message, count, standing) => {
  const { clips } = withPlacesLeft(THERE, { ...THERE, clips: CLIPS, count }, message)
  expect(standingAfter({ clips, outputs: count })).toEqual(standing)
})
