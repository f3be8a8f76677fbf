import { expect, test } from 'vitest'

import { wishOfClips } from '../clips-wanted/clips-wanted.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { oldOnesOffer, withOldKept, withOldTurned } from './old-ones.ts'

const { made: MADE, facts: FACTS } = finishedClips(BAKERS)
const [RING, ROOF] = [BAKERS.ring[0]!, BAKERS.roof[0]!]
const planFor = (text: string): Wish => wishOfClips(MADE, text, FACTS)!
const labelOf = (plan: Wish): string | undefined => oldOnesOffer(plan, plan)?.label
const besideIn = ({ clips = [] }: Wish): (boolean | undefined)[] =>
  clips.map(({ isBeside }) => isBeside)

test('a plan offers to keep all old clips that it changes, and the other way round', () => {
  const plan = planFor('both 10 seconds')
  expect(labelOf(plan)).toBe(`Keep the old “${RING}” and “${ROOF}” as well`)
  const turned = withOldTurned(plan, '', FACTS)!
  expect(besideIn(turned)).toEqual([true, true])
  expect(labelOf(turned)).toBe(`In place of the old “${RING}” and “${ROOF}”`)
  expect(besideIn(withOldTurned(turned, '', FACTS)!)).toEqual([undefined, undefined])
})

test('a plan that changes no clip offers nothing of the kind', () => {
  expect(labelOf(planFor('one more about the van'))).toBeUndefined()
})

test.each([
  ['Please keep the old version as well. I need both.', [true, true]],
  ['keep the old ring version too', [true, undefined]],
])('of an open plan, %j keeps what it names', (text, beside) => {
  expect(besideIn(withOldKept(planFor('both 10 seconds'), text, FACTS)!)).toEqual(beside)
})
