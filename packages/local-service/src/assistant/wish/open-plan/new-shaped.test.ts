import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { shapedIn } from './new-in-shape.ts'
import { withNewShaped } from './new-shaped.ts'

const { made, facts } = finishedClips(BAKERS)

/** What a plan makes of the two clips, and of a new one about the van */
const shapesOf = (plan?: Wish): string[] | undefined =>
  plan && shapedIn(plan).map(({ becomes, aspect }) => [becomes, aspect].filter(Boolean).join(' '))

test.each([
  ['Both square. Plus the story of the van', ['changed 1:1', 'changed 1:1', 'new 1:1']],
  ['The roof one square. Plus the story of the van', ['kept', 'changed 1:1', 'new 9:16']],
  ['The story of the van, and the ring one wide', ['changed 16:9', 'kept', 'new 9:16']],
  ['2 more. One wide, one square', ['kept', 'kept', 'new 16:9', 'new 1:1']],
  ['One more, but the roof one wide please', ['kept', 'changed 16:9', 'new 9:16']],
  ['The story of the van, wide as well', ['kept', 'kept', 'new 16:9']],
])(
  '%j brings a new clip in the shape that is said of it, or else in that of the others',
  (text, shapes) => {
    expect(shapesOf(withText(made, text, facts))).toEqual(shapes)
  },
)

const SQUARE = withText(made, 'Both square, and one more about the van, upright', facts)

test.each([
  ['the van square too obviously', '1:1'],
  ['the new one should be wide, not upright', '16:9'],
  ['the new one in square, like the ring', '1:1'],
  ['the ring one wide', undefined],
  ['all of them wide', undefined],
  ['the van in wide as well', undefined],
  ['the van wide, and drop the ring one', undefined],
])('of an open plan, %j changes the new clip alone, if anything', (text, shape) => {
  const next = withNewShaped(SQUARE, text, facts)
  expect(shapesOf(next)).toEqual(shape && ['changed 1:1', 'changed 1:1', `new ${shape}`])
})
