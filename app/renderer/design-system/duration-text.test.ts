import { expect, test } from 'vitest'

import { formatCompactDuration, formatDurationText } from './duration-text.ts'

test.each([
  [59.9, '0:59', '59s'],
  [65, '1:05', '1m5s'],
  [3605, '1:00:05', '1h0m5s'],
  [Number.NaN, '0:00', '0s'],
])('%f seconds read %s and %s', (seconds, clock, compact) => {
  expect([formatDurationText(seconds), formatCompactDuration(seconds)]).toEqual([clock, compact])
})
