/*
 * Checks that an order which counts clips and then names as many comes back with the names in
 * place of the count. A row without a second text, or with undefined, expects its own text back.
 */
import { expect, test } from 'vitest'

import { withCountedNamed } from './counted-out.ts'

// "Three" makes end 2 * 3 - 1 = 5: three names and the two separators that split keeps between
// them. "The rest is fine" gives too few parts for "two", so that order stays.
test.each([
  ['two of them can go, the phones and the pilot', 'the phones and the pilot can go'],
  [
    'two can go: the phones and the pilot, and the cow last',
    'the phones and the pilot can go, and the cow last',
  ],
  [
    'please delete three clips, the phones, the pilot and the cow. One more instead',
    'please delete the phones and the pilot and the cow. One more instead',
  ],
  ['one of them can go, whichever you like', undefined],
  ['two can go, the rest is fine', undefined],
  ['drop two and make the pilot wide', undefined],
  ['the long one can go, the single ones are enough', undefined],
])('%j counts clips that it names', (text, told = text) => {
  expect(withCountedNamed(text)).toBe(told)
})
