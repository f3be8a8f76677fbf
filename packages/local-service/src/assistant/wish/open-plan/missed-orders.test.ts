import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../runs/brief.ts'
import { clipsShowing } from '../testing/clips-showing.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { withMissedDone } from './missed-orders.ts'

const { made, facts } = clipsShowing({ ring: [0, 3], roof: [4, 6], trumpet: [7, 8] })
const CLIPS: PlannedClip[] = [
  { projectId: 'ring', becomes: 'changed', aspect: '16:9', isAsLong: true },
  { projectId: 'roof', becomes: 'kept' },
  { projectId: 'trumpet', becomes: 'kept' },
]

const planAfter = (text: string): Wish => ({
  ...made,
  isDone: undefined,
  count: 1,
  aspect: '16:9',
  before: made,
  clips: CLIPS,
  talk: { texts: [text], from: made.made! },
})

const withAll = (there: Wish, order: string): Wish => withText(there, order, facts)

test.each([
  [
    'the ring one wide, and the roof one should be square',
    "you haven't made the roof one square",
    { ring: '16:9', roof: '1:1' },
  ],
  [
    'the ring one wide, and throw the roof one out',
    'you left the roof in',
    { ring: '16:9', roof: 'out' },
  ],
])('of %j, a plan lacks what %j says', (order, text, wanted) => {
  const { clips = [], aspect } = withText(planAfter(order), text, facts)
  const changes = clips.flatMap(({ projectId, becomes, aspect: own = aspect }) =>
    becomes === 'kept' ? [] : [[projectId, becomes === 'replaced' ? 'out' : own]],
  )
  expect(Object.fromEntries(changes)).toEqual(wanted)
})

test.each([
  'i still need the trumpet one',
  'the trumpet one is still there',
  'the trumpet one wide',
])('nothing was missed of an order by %j', (text) => {
  const plan = planAfter('the ring one wide, and throw the trumpet one out')
  expect(withMissedDone(plan, text, facts, withAll)).toBeUndefined()
})
