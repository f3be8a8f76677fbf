import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../runs/brief.ts'
import { changedWish } from '../message/changed-wish.ts'
import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { withUnspokenLeft } from './clips-unspoken.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)
const ALL = made.made!

test.each([
  ['drop the goat one, and give me two others instead', ['goat']],
  ['the goat one is a bit dull. swap it for the one about the oven', ['goat']],
  ['the van one shorter, and lose the goat one', ['goat']],
  ['make the roof one square, and one more about the oven', []],
  ['keep the goat one', []],
  ['bin it', []],
  ['the first and the third are basically the same, one of them can go', ['goat']],
  ['throw them all away', ALL],
  ['I like none of these, three others please', ALL],
  ['swap the rest, the van one stays', ['ring', 'roof', 'goat']],
])('of a plan that takes out every clip, %j leaves only that for %j', (text, going) => {
  const clips = ALL.map((projectId): PlannedClip => ({ projectId, becomes: 'replaced' }))
  const plan = {
    ...made,
    isDone: undefined,
    before: made,
    count: 1,
    clips: [...clips, { becomes: 'new' as const }],
    latest: changedWish(made, text, facts).latest,
  }
  const left = withUnspokenLeft(made, plan, text, facts).clips!
  expect(left.flatMap((each) => (each.becomes === 'replaced' ? each.projectId : []))).toEqual(going)
})
