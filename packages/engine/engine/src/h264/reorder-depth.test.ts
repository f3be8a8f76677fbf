/*
 * Checks on whole configuration records that stateReorderDepth adds the depth to a parameter set
 * that lacks it, and that a second run with another depth leaves the stated one alone.
 */
import { expect, test } from 'vitest'

import { stateReorderDepth } from './index.ts'

const recordOf = (set: string): Buffer => {
  const length = (set.length / 2).toString(16).padStart(4, '0')
  return Buffer.from(`0164001fffe1${length}${set}01000428ee3cb0`, 'hex')
}

test.each([
  ['of a phone', '2764001fac56c05005ba6a02020204', '2764001fac56c05005ba6a0202020f080411a0'],
  ['without usability information', '6742001ff402802dc8', '6742001ff402802dd00f080411a0'],
])('a parameter set %s comes to state the reorder depth, once', (_, set, stated) => {
  expect(Buffer.from(stateReorderDepth(recordOf(set), 1))).toEqual(recordOf(stated))
  expect(Buffer.from(stateReorderDepth(recordOf(stated), 3))).toEqual(recordOf(stated))
})
