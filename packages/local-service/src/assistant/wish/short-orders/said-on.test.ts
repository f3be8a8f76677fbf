/*
 * Checks that an order cut in two by a full stop, or put as a question, is joined into one, and
 * that similar texts stay untouched.
 */
import { expect, test } from 'vitest'

import { withSaidOn } from './said-on.ts'

test.each([
  ['I want the goat back. Instead of the dress', 'I want the goat back Instead of the dress'],
  [
    'one about the sea. in place of the goat one please. thanks',
    'one about the sea in place of the goat one please. thanks',
  ],
  ['n whats the guitar one w/o the crying bit', 'n the guitar one w/o the crying bit'],
  ['what about the goat clip without the song?', 'the goat clip without the song?'],
])('“%s” is one order', (text, told) => {
  expect(withSaidOn(text)).toBe(told)
})

// "Instead of the dress" joins the sentence before it only if its own sentence ends there. The
// questions stay because no "one without" follows.
test.each([
  'The goat is great. Instead of the dress I want the sea',
  'Make it wide. Instead of the dress, the sea',
  "what's the price without captions",
  "what's the goat one about",
])('“%s” stays as it was written', (text) => {
  expect(withSaidOn(text)).toBe(text)
})
