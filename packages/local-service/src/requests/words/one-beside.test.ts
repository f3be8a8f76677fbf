import { expect, test } from 'vitest'

import { clipsOrdered } from '../ordered-clips.ts'
import { readingOf } from '../read-message.ts'

test.each([
  ['2 funny ones and the one with the dog', 3],
  ['two sad ones plus the letter', 3],
  ['top 3 plus the goat', 4],
  ['3 clips plus one more about the goat', 4],
  ['3 funny ones: the dog, the cat and the goat', 3],
  [
    'Three clips about family members for our Sunday newsletter, please, square, and one about an archaeological find that was under his nose.',
    4,
  ],
  ['three clips about my family: one about mum and one about dad', 3],
])('%j orders %d clips', (text, count) => {
  expect(clipsOrdered(readingOf(text, { state: 'none' })).count).toBe(count)
})
