import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

const { made, facts } = finishedClips(BAKERS)
const ORDER = 'the roof one 10 seconds, and the ring one wide'

test.each([
  ['plus the trumpet, 15 seconds', ['as it is', 'about 10 seconds', 'about 15 seconds']],
  ['and the trumpet in square', ['as it is', 'about 10 seconds', 'as it is']],
  ["no, don't shorten the roof one", ['as it is', 'as it is']],
])('after an order for a short clip and a wide one, %j leaves the lengths %j', (text, lengths) => {
  const answered = (wish: Wish): Wish => ({ ...wish, open: undefined, latest: undefined })
  const { clips } = withText(answered(withText(made, ORDER, facts)), text, facts)
  expect(clips!.map(({ lasting }) => lasting ?? 'as it is')).toEqual(lengths)
})
