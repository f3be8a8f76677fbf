import { expect, test } from 'vitest'

import { changedWish } from '../../message/changed-wish.ts'
import { BAKERS, finishedClips } from '../../testing/finished-clips.ts'
import { withShapeOfNew } from './shape-of-new.ts'

const { made, facts } = finishedClips(BAKERS)

test.each([
  ['I would love the story of the van. And the ring one wide too', '9:16'],
  ['One more about the van, wide', '16:9'],
])('%j makes a clip of the shape that is said of it', (text, shape) => {
  const { latest } = changedWish(made, text, facts)
  const said = { latest: latest!, wish: made, there: made }
  const { known } = withShapeOfNew([{ becomes: 'new', aspect: '16:9' }], said, facts)
  expect(known[0]!.aspect).toBe(shape)
})
