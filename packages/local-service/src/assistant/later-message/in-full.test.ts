import { expect, test } from 'vitest'

import type { Wish } from '../wish.ts'
import { inFull } from './in-full.ts'

const CLIPS: Wish = { goal: 'CLIPS', request: '3 clips, 30 seconds each', count: 3, links: [] }
const TEASER: Wish = { goal: 'TEASER', request: 'a teaser', count: 1, links: [] }

test.each([
  ['make it 45', CLIPS, 'make it 45 seconds'],
  ['make it 4', CLIPS, 'make it 4 clips'],
  ['make it 4', TEASER, 'make it 4 seconds'],
  ["they're 20 seconds, I need 40", CLIPS, 'I need 40 seconds'],
  ['these are longer than a minute!', CLIPS, 'make them at most a minute!'],
  ['10 seconds longer', CLIPS, 'about 40 seconds'],
  ['half as long', CLIPS, 'about 15 seconds'],
  ['20% shorter', CLIPS, 'about 24 seconds'],
  ['twice as many, please', CLIPS, '6 clips, please'],
  ['half the number of clips', CLIPS, '2 clips'],
  ["it's a bit long", CLIPS, "it's too long"],
  ['the 3 dogs stay out', CLIPS, 'the 3 dogs stay out'],
  ['only about 1990', CLIPS, 'only about 1990'],
])('"%s" is completed from the plan', (line, wish, whole) => {
  expect(inFull(line, wish)).toBe(whole)
})
