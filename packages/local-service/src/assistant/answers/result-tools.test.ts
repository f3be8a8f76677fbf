import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const BY_HAND = /three dots of/

test.each([
  // Titles: The first day, The long way, The sea, The letter
  [
    'The boss hates the first one. Kick it out, and 2 new ones please',
    /in place of “The first day”/,
  ],
  ['throw the letter one away, and make the sea one wide', /without “The letter”/],
  ['a wide version of the sea one, and throw the letter one away', /without “The letter”/],
])('“%s” leads to a plan that takes a clip out, and nobody is sent to do it', (text, gone) => {
  const { plan, text: told } = converse(['4 clips', 'start', text])
  expect([plan, told]).toEqual([expect.stringMatching(gone), expect.not.stringMatching(BY_HAND)])
})

test('the last clip that there is goes by hand only, and that is told', () => {
  const { card, text } = converse(['1 clip', 'start', 'delete it'])
  expect([card, text]).toEqual([undefined, expect.stringMatching(BY_HAND)])
})
