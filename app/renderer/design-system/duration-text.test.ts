/*
 * Runs the same durations through three formatters; 59.9 shows that fractions are cut, not
 * rounded, and NaN that a non-finite duration reads as zero.
 */
import { expect, test } from 'vitest'

import { formatCompactDuration, formatDurationText, formatMinutes } from './duration-text.ts'

test.each([
  [59.9, '0:59', '0:59', '59s'],
  [65, '1:05', '1:05', '1m5s'],
  [3605, '1:00:05', '60:05', '1h0m5s'],
  [Number.NaN, '0:00', '0:00', '0s'],
])('%f seconds read %s, %s and %s', (seconds, clock, minutes, compact) => {
  const texts = [formatDurationText, formatMinutes, formatCompactDuration].map((format) =>
    format(seconds),
  )
  expect(texts).toEqual([clock, minutes, compact])
})
