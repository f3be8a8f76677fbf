/*
 * Runs whole requests through the reader and checks the passages, the form and what comes back for
 * blank texts.
 */
import { expect, test } from 'vitest'

import { understandingOf } from './index.ts'

const told = (text: string): string[] =>
  understandingOf(text).passages.map(({ part, text: words }) => `${part}: ${words}`)

// The lists are compared whole and in order, so a passage too many fails as well: the talk about
// bread must not turn up as a wanted topic.
test.each([
  [
    "2 clips for my coaching clients. Not the pricing stuff, they've had enough of that from me haha",
    ['count: 2', 'unwanted: the pricing'],
  ],
  ['Politics would upset my customers. 3 clips', ['unwanted: Politics', 'count: 3']],
  ['Everybody asks about the oven, so 2 clips', ['wanted: the oven', 'count: 2']],
  ['goats, bees, the dog', ['wanted: goats', 'wanted: bees', 'wanted: the dog']],
  ['This is my talk about bread. 4 clips, 30 seconds each', ['count: 4']],
])('"%s"', (text, passages) => {
  expect(told(text)).toEqual(passages)
})

test('tells what is to be made', () => {
  const requests = {
    'best moments for instagram please': 'clips',
    'boil it down to five minutes': 'summary',
    'just take out the ums and put captions on the whole thing': 'edit',
    'how much would that cost me?': 'nothing',
  }
  // The text is compared along with its form so that a failure shows which request was misread.
  for (const [text, form] of Object.entries(requests))
    expect([text, understandingOf(text).form]).toEqual([text, form])
})

test('finds nothing where nothing is said', () => {
  // Only the named fields are compared, as the answer also holds functions and likelihoods.
  for (const text of ['', ' ', '\n'])
    expect(understandingOf(text)).toMatchObject({ passages: [], form: 'unsaid' })
})
