/*
 * Checks which places in a story placesQuoted finds for quoted words: lone quotes, several joined
 * by "and", ranges, and quotes that run on. Every case reads the same five sentences.
 */
import { expect, test } from 'vitest'

import type { ClipSentence } from '../../../../choosing/index.ts'
import { placesQuoted } from './quoted-sentences.ts'

const SENTENCES = [
  'We bought a goat for the orchard.',
  'She ate the laundry first.',
  'Then she ate the hat of the vicar.',
  'He wears a helmet now.',
  'The roof nearly finished us.',
].map((text, at): ClipSentence => {
  const isShown = { isShown: true, isThere: true, isOpening: at === 0 }
  // Place 4 lies beyond the story, so a quote that goes "on" or "until the end" stops at 3.
  return { text, startMs: at * 5_000, endMs: (at + 1) * 5_000, ...isShown, isBeyond: at === 4 }
})

// A quote matching no sentence gives undefined, as do words without quote marks, never an empty
// list.
test.each([
  ['“She ate the laundry first. Then she ate the hat of the vicar.”', [1, 2]],
  ['“we bought a goat” and “he wears a helmet now”', [0, 3]],
  ['“she ate the laundry” to “wears a helmet”', [1, 2, 3]],
  ['“then she ate the hat” on', [2, 3]],
  ['“she ate the laundry” until the end of the story', [1, 2, 3]],
  ['“she ate the laundry” on its own', [1]],
  ['“the ferry was late that day”', undefined],
  ['the hat of the vicar', undefined],
])('%s quotes these sentences of a story: %j', (words, places) => {
  expect(placesQuoted(words, SENTENCES)).toEqual(places)
})
