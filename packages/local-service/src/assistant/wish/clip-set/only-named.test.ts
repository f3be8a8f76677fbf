import { expect, test } from 'vitest'

import { changedWish } from '../message/changed-wish.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { arranged } from './arranged.ts'
import { withOnlyNamed } from './only-named.ts'

const { made: MADE, facts: FACTS } = finishedClips(BAKERS)

/** Whether the clip of the ring goes, where a message was taken to want that */
function isOutAfter(text: string): boolean {
  const { latest } = changedWish(MADE, text, FACTS)
  const next: Wish = { ...arranged(MADE, ['roof'], FACTS), latest }
  return !withOnlyNamed(MADE, next, FACTS).made!.includes('ring')
}

test('no clip goes at once while another one is named', () => {
  expect(isOutAfter('throw out the dough one')).toBe(true)
  expect(isOutAfter('throw out the first one')).toBe(true)
  expect(isOutAfter('throw out the beam one')).toBe(false)
  expect(isOutAfter('The dough one is fine. Throw out the beam one')).toBe(false)
})
