/*
 * Checks when a message about clips of one subject leaves open which of them should go, so that it
 * has to be asked.
 */
import { expect, test } from 'vitest'

import { finishedClips } from '../testing/finished-clips.ts'
import { wishOfSomeGoing } from './some-going.ts'

const { made, facts } = finishedClips({
  tailor: ['Ilka is a tailor.', 'She kept all the cloth.'],
  gull: ['Gordon is a seagull.', 'He only steals yellow balls.'],
  curtain: ['Ilka sewed a curtain.', 'It would not open.'],
})

// Ilka is in two clips and the seagull in one, so "too much seagull" leaves no choice to ask
// about. "The weakest one" and "both" already say which.
test.each([
  ['too much ilka now', true],
  ["there's a bit too much of ilka in these", true],
  ['some of the ilka clips have to go', true],
  ['less ilka please', true],
  ['take out one of the ilka clips', true],
  ['take out the weakest one of the ilka clips', false],
  ['too much seagull', false],
  ['both of the ilka clips can go', false],
  ['some of the ilka clips shorter', false],
  ['too much ilka, do the piano instead', false],
])('where several clips tell of Ilka, %j asks which are to go: %s', (text, isAsked) => {
  expect(wishOfSomeGoing(made, text, facts)?.latest?.isOfSomeGoing ?? false).toBe(isAsked)
})
