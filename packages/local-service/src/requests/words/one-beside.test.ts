import { expect, test } from 'vitest'

import { clipsOrdered } from '../ordered-clips.ts'
import { readingOf } from '../read-message.ts'

test.each([
  ['2 funny ones and the one with the dog', 3],
  ['two sad ones plus the letter', 3],
  ['3 funny ones: the dog, the cat and the goat', 3],
])('%j orders %d clips', (text, count) => {
  expect(clipsOrdered(readingOf(text, { state: 'none' })).count).toBe(count)
})
