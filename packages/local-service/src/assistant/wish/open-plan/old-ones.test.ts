import { expect, test } from 'vitest'

import { wishOfClips } from '../clips-wanted/clips-wanted.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { withOldKept } from './old-ones.ts'

const { made: MADE, facts: FACTS } = finishedClips(BAKERS)
const planFor = (text: string): Wish => wishOfClips(MADE, text, FACTS)!
const besideIn = ({ clips = [] }: Wish): (boolean | undefined)[] =>
  clips.map(({ isBeside }) => isBeside)

test.each([
  ['Please keep the old version as well. I need both.', [true, true]],
  ['keep the old ring version too', [true, undefined]],
])('of an open plan, %j keeps what it names', (text, beside) => {
  expect(besideIn(withOldKept(planFor('both 10 seconds'), text, FACTS)!)).toEqual(beside)
})
