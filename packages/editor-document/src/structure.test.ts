import { expect, test } from 'vitest'

import { deepEqual } from './structure.ts'

test.each<[unknown, unknown, boolean]>([
  [{ a: [1, { b: 2 }] }, { a: [1, { b: 2 }] }, true],
  [{ a: [1, { b: 2 }] }, { a: [1, { b: 3 }] }, false],
  [{ a: 1 }, { a: 1, b: undefined }, true],
  [[], {}, false],
  [[1], [1, 2], false],
  [{}, { constructor: 1 }, false],
  [null, {}, false],
])('%j equals %j: %s', (one, other, isEqual) => {
  expect([deepEqual(one, other), deepEqual(other, one)]).toEqual([isEqual, isEqual])
})
