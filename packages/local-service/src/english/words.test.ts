import { expect, test } from 'vitest'

import { stemOf } from './words.ts'

test('forms of one word have a stem in common, and no text is too long for one', () => {
  expect(new Set(['price', 'prices', 'pricing'].map(stemOf)).size).toBe(1)
  expect(stemOf('s'.repeat(8_000))).not.toBe('')
})
