/*
 * Checks that an expected count above the limit is refused at once.
 */
import { expect, test } from 'vitest'

import { createSampleColumns } from './sample-columns.ts'

test('no memory is set aside for more samples than any file has', () => {
  expect(() => createSampleColumns(50_000_000)).toThrow('More than 10000000 samples in one track')
})
