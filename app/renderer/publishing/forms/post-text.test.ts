/*
 * Checks cutting by units and by bytes, and joining hashtags to a description.
 */
import { expect, test } from 'vitest'

import { suggestionDescription, truncateUnits, truncateUtf8 } from './post-text.ts'

test('a text is cut to its limit, never inside a character', () => {
  // Each character takes 3 bytes: 1666 of them fill 4998, and the next would need 5001.
  expect(truncateUtf8('語'.repeat(2000), 5000)).toHaveLength(1666)
  expect([truncateUnits('ab😀', 3), truncateUtf8('ab😀', 5)]).toEqual(['ab', 'ab'])
})

test.each([
  ['A day at sea', ['sea  #boat', ''], 'A day at sea\n\n#sea #boat'],
  ['', ['sea'], '#sea'],
  ['A day at sea', [], 'A day at sea'],
])('"%s" with the hashtags %j', (description, hashtags, expected) => {
  const suggestion = { title: '', suggestionId: 'one', description, hashtags }
  expect(suggestionDescription(suggestion)).toBe(expected)
})
