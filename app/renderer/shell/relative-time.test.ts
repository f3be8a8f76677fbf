/*
 * Checks the wording of relative times: the rounding in English, last month in four other
 * languages, and a date that cannot be read.
 */
import { expect, test } from 'vitest'

import { formatRelativeTime } from './relative-time.ts'

/**
 * A fixed present keeps the texts independent of the clock.
 */
const NOW = Date.parse('2026-06-20T12:00:00Z')
const DAY_S = 86_400

test.each([
  [-30, 'Just now'],
  [30, 'in 1 minute'],
  [-89, '1 minute ago'],
  [-DAY_S, 'yesterday'],
  [-45 * DAY_S, 'last month'],
  [45 * DAY_S, 'in 2 months'],
  [-800 * DAY_S, '27 months ago'],
])('%i seconds from now reads "%s"', (seconds, text) => {
  expect(formatRelativeTime(NOW + seconds * 1000, 'en', 'Just now', NOW)).toBe(text)
})

test.each([
  ['es', 'el mes pasado'],
  ['fr', 'le mois dernier'],
  ['it', '1 mese fa'],
  ['pt', 'há 1 mês'],
])('in "%s", last month reads "%s" and fits into a sentence', (locale, text) => {
  expect(formatRelativeTime(NOW - 30 * DAY_S * 1000, locale, undefined, NOW)).toBe(text)
})

test('a date that cannot be read has no text', () => {
  expect(formatRelativeTime('soon', 'en', 'Just now')).toBe('')
})
