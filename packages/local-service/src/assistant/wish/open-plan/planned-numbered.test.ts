import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import { withPlannedNumbered } from './planned-numbered.ts'

const { made, facts } = finishedClips(BAKERS)
const after = (text: string) => withText(made, text, facts)

test.each([
  ['three more', 'the second one square', 'clip 4 square'],
  ['three more', 'the first two shorter', 'clips 3 and 4 shorter'],
  ['three more', 'the last, please, in landscape', 'clip 5, please, in landscape'],
  ['three more', 'clip 2 square', 'clip 2 square'],
  ['three more', 'without the last sentence', 'without the last sentence'],
  // These count the clips that are there, too.
  ['one more', 'the first one square', 'the first one square'],
  ['two more, and the roof one square', 'the second one shorter', 'the second one shorter'],
])('beside a plan for %j, %j means %j', (order, text, meant) => {
  expect(withPlannedNumbered(text, after(order))).toBe(meant)
})
