import type { Aspect } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { refusesShape } from './looks.ts'

test.each<[string, Aspect, boolean]>([
  ['one more, only for the feed, so no wide', '16:9', true],
  ['the goat wide. no square ones', '1:1', true],
  ['the goat wide. no square ones', '16:9', false],
  ['no wide one yet, so make the goat wide', '16:9', false],
  ['no, wide', '16:9', false],
])('“%s” refuses %s: %s', (text, aspect, isRefused) => {
  expect(refusesShape(text, aspect)).toBe(isRefused)
})
