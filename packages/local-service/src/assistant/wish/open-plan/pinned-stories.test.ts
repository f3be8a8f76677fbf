import { expect, test } from 'vitest'

import type { PlannedClip } from '../../../runs/brief.ts'
import { BAKERS_AND_MORE, finishedClips } from '../testing/finished-clips.ts'
import { withoutPinned } from './pinned-stories.ts'

const { made, facts } = finishedClips(BAKERS_AND_MORE)
const trumpet = { ...facts.storiesTold()[3]!, title: 'A trumpet', score: 50, topics: ['a trumpet'] }
const clips = made.made!.map((projectId): PlannedClip => ({ projectId, becomes: 'kept' }))
const plan = {
  ...made,
  isDone: undefined,
  before: made,
  count: 1,
  clips: [...clips, { becomes: 'new' as const }],
  shows: [trumpet],
}

test.each([
  ['the trumpet is right, keep that, but the goat I want square', 'but the goat I want square'],
  ['I love the trumpet, keep it! The van can go', 'The van can go'],
  // These speak of clips that are there, of others, or of nothing else.
  ['the goat is right, keep that, but the van I want square'],
  ['the trumpet is right, keep that, and the others wide'],
  ['the trumpet is right, keep that'],
])('of %j, only %j orders anything', (text, order = text) => {
  expect(withoutPinned(plan, text, facts)).toBe(order)
})
