import { expect, test } from 'vitest'

import { withItNamed } from './it-named.ts'

test.each([
  [
    'For the anniversary of the boiler accident one serious clip about it, and three funny ones',
    'For the anniversary of it one serious clip about the boiler accident, and three funny ones',
  ],
  [
    'We need the choir for Sunday: a clip about that',
    'We need that for Sunday: a clip about the choir',
  ],
  [
    'My uncle Florentin is 90, two clips about him',
    'him is 90, two clips about My uncle Florentin',
  ],
  ['A clip about the goat, and one about her dog', 'A clip about the goat, and one about her dog'],
  ['Can you make a clip about it?', 'Can you make a clip about it?'],
])('of “%s”, what “it” is has its name there', (text, named) => {
  expect(withItNamed(text)).toBe(named)
})
