import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const BY_HAND = /three dots of/

test.each([
  // Titles: The first day, The long way, The sea, The letter
  [
    'The boss hates the first one. Kick it out, and 2 new ones please',
    /in place of “The first day”/,
  ],
  ['throw the letter one away, and make the sea one wide', /“The letter” is taken out/],
  ['a wide version of the sea one, and throw the letter one away', /“The letter” is taken out/],
])('“%s” leads to a plan that takes a clip out, and nobody is sent to do it', (text, gone) => {
  const { plan, text: told } = converse(['4 clips', 'start', text])
  expect([plan, told]).toEqual([expect.stringMatching(gone), expect.not.stringMatching(BY_HAND)])
})

test('a clip is swapped for a topic beside what is done by hand to all', () => {
  const wish = 'bigger captions on all of them and the leaf blower instead of the second clip'
  const { text, plan } = converse(['3 clips', 'start', wish])
  expect(plan).toBe('1 new clip about the leaf blower, in place of “The long way”')
  expect(text).toContain('Open the clip for that: under Captions')
})

test.each([
  ['1 and 3 without the swearing', '“The first day” and “The sea”'],
  ['take 5 seconds off the end of number 1', '“The first day”'],
  ['the second one should end 4 seconds earlier', '“The long way”'],
])('“%s” is cut by hand in %s, and no others are sold', (message, clips) => {
  const { text, brief } = converse(['3 clips', 'start', message])
  expect([text, brief]).toEqual([
    expect.stringContaining(`Open ${clips} for that: under Adjust`),
    undefined,
  ])
})

test('what is done by hand beside a plan is told with where, and not asked about', () => {
  const wish = 'The second one needs bigger writing, my dad can’t read it. And one more, please'
  const { text, plan } = converse(['3 clips', 'start', wish])
  expect(plan).toContain('1 more clip')
  expect(text).toContain('Open “The long way” for that: under Captions')
  expect(text).not.toContain('bigger writing')
})

test('whoever is glad of an answer that names a clip is sent nowhere', () => {
  const [asked, glad] = ['great', 'perfect, thanks'].map((message) =>
    converse(['3 clips', 'start', 'which one is the longest?', message]),
  )
  expect([asked!.text, glad!.text]).toEqual(['Glad you like it.', "You're welcome."])
})
