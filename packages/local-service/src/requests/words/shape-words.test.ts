import { expect, test } from 'vitest'

import { shapeIn } from './looks.ts'

test.each([
  ['the uprights', '9:16'],
  ['a bit wider', '16:9'],
  ['in 1:1', '1:1'],
  ['from 1:15 on', undefined],
  ['the landscaped garden', undefined],
])('the shape that “%s” names is %s', (words, shape) => {
  expect(shapeIn(words)).toBe(shape)
})
