/*
 * Checks substituteChar on wrapping at both ends of a range, on characters outside every class, on
 * a weight above 1 and on a half-way step towards charValue.
 */
import type { Pose } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { substituteChar } from './substitute-char.ts'

test.each<[string, Pose, number, string]>([
  ['a', { charOffset: -1 }, 1.5, 'z'],
  ['!', { charOffset: 3 }, 1, '!'],
  ['👩‍🚀', { charOffset: 3 }, 1, '👩‍🚀'],
  ['~', { charOffset: 3, charRange: 'full' }, 1, '#'],
  ['a', { charValue: 65, charRange: 'full' }, 0.5, 'Q'],
  ['a', { charValue: 65 }, 0.5, 'k'],
])('%s under %j at %d shows %s', (char, pose, weight, shown) => {
  expect(substituteChar(char, pose, weight)).toBe(shown)
})
