import { expect, test } from 'vitest'

import { truncateUnits, truncateUtf8 } from './post-text.ts'

test('a text is cut to its limit, never inside a character', () => {
  expect(truncateUtf8('語'.repeat(2000), 5000)).toHaveLength(1666)
  expect([truncateUnits('ab😀', 3), truncateUtf8('ab😀', 5)]).toEqual(['ab', 'ab'])
})
