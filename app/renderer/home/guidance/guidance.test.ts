import { expect, test } from 'vitest'

import { replaceSuggestion } from '../../features/conversations/index.ts'
import { durationRuleViolation } from './duration-rule.ts'

test.each([
  ['edit', 1200, null],
  ['edit', 1500, 25],
  ['clips', 300, null],
  ['clips', 280, 5],
  ['clips', 20, 1],
  ['clips', 0, null],
] as const)('%s with a video of %i s', (suggestion, seconds, minutes) => {
  expect(durationRuleViolation(suggestion, seconds * 1000)).toEqual(
    minutes && { suggestion, minutes },
  )
})

test.each([
  ['', 'Edit it'],
  ['Make clips', 'Edit it'],
  ['Make clips\nfor TikTok', 'Edit it\nfor TikTok'],
  ['for TikTok ', 'Edit it\nfor TikTok'],
])('a suggestion keeps the own words of %j', (draft, result) => {
  expect(replaceSuggestion('Edit it', draft, ['Make clips', 'Edit it'])).toBe(result)
})
