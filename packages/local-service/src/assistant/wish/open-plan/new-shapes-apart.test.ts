import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

const { made, facts } = finishedClips(BAKERS)

test.each([
  ['add the van and the oven. The van square, the oven wide', 'van 1:1, oven 16:9'],
  ['two more: the van square, the oven wide', 'van 1:1, oven 16:9'],
  ['one about the van and one about the oven. oven wide please, van square', 'van 1:1, oven 16:9'],
  ['one more about the van. The ring wide, the roof square', 'ring 16:9, roof 1:1, van 9:16'],
  ['two more, the van and the oven. But make the new ones square', 'van 1:1, oven 1:1'],
])('after "%s" each clip has the shape that is said of it', (text, shapes) => {
  const { clips = [], shows = [], aspect } = withText(made, text, facts)
  const left = shows.map(({ topics = [] }) => topics[0]!.replace('the ', ''))
  const told = clips.flatMap(({ projectId, becomes, aspect: own }) =>
    becomes === 'kept' ? [] : `${projectId ?? left.shift()} ${own ?? aspect}`,
  )
  expect(told.join(', ')).toBe(shapes)
})
