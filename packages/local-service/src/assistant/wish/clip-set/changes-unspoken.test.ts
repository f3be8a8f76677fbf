import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../runs/brief.ts'
import { changedWish } from '../message/changed-wish.ts'
import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { withUnspokenUnchanged } from './changes-unspoken.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)
const ALL = made.made!

test.each([
  ['trim the van one a little and give me 1 more with an animal', ['van']],
  ['the goat one wide, and one more about the oven', ['goat']],
  ['the first two wide, too. I love the goat', ['ring', 'roof']],
  ['the van one shorter, everything else stays', ['van']],
  ['the two beams one wide', ['roof']],
  ['all of them shorter, and one more', ALL],
  ['one more, and make them square', ALL],
  ['the ring one is fine, the others a bit shorter', ALL],
])('of a plan that changes every clip, %j leaves only what it does to %j', (text, after) => {
  const clips = ALL.map((projectId): PlannedClip => ({ projectId, becomes: 'changed' }))
  const { latest } = changedWish(made, text, facts)
  const plan = { ...made, isDone: undefined, before: made, count: ALL.length, clips, latest }
  const left = withUnspokenUnchanged(made, plan, text, facts).clips!
  expect(left.flatMap((each) => (each.becomes === 'changed' ? each.projectId : []))).toEqual(after)
})
