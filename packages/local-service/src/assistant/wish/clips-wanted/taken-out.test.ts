import { expect, test } from 'vitest'

import { changedWish } from '../message/changed-wish.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { losesShape, withAllBack } from './taken-out.ts'

const { made: there, facts } = finishedClips(BAKERS)
const latestOf = (wish: Wish, text: string) => changedWish(wish, text, facts).latest!

test.each([
  ['Please bring them back', true],
  ['Please bring them back, and square', false],
  ['bring the ring back', false],
])('right after all but one were taken out, %j wants all of these: %s', (text, isAll) => {
  const left = { ...there, made: there.made!.slice(0, 1), sets: [there.made!] }
  const back = withAllBack(left, latestOf(left, text), facts)
  expect(back?.made).toEqual(isAll ? there.made : undefined)
})

test.each([
  ['They only take square videos. The upright ones can go.', true],
  ['throw out the roof one', false],
  ['make the roof one square', false],
])('%j orders a shape that is lost where clips only go: %s', (text, isLost) => {
  expect(losesShape(there, latestOf(there, text), facts)).toBe(isLost)
})
