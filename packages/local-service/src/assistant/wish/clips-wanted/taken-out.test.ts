import { expect, test } from 'vitest'

import { changedWish } from '../message/changed-wish.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import { losesShape } from './taken-out.ts'

const { made: there, facts } = finishedClips(BAKERS)

test.each([
  ['Please bring them back', true],
  ['no, leave them in', true],
  ['great, leave it like that', false],
  ['bring the ring back', false],
])('right after all but one were taken out, %j wants all of these: %s', (text, isAll) => {
  const left = there.made!.slice(0, 1)
  const next = withText(
    { ...there, made: left, results: facts.resultsOf(left), sets: [there.made!] },
    text,
    facts,
  )
  expect(next.made).toEqual(isAll ? there.made : left)
})

test.each([
  ['They only take square videos. The upright ones can go.', true],
  ['throw out the roof one', false],
  ['make the roof one square', false],
])('%j orders a shape that is lost where clips only go: %s', (text, isLost) => {
  expect(losesShape(there, changedWish(there, text, facts).latest!, facts)).toBe(isLost)
})
