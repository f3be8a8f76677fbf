import { expect, test } from 'vitest'

import { tellsMissing } from './missing-told.ts'

test.each([
  ['the short one has lost its charm', true],
  ['The square one of the father has disappeared.', true],
  ['Without the brother one does not understand why he is angry.', true],
  ['hm, without the ring, nobody gets it', true],
  ['Without the ring it makes no sense. Can I have the long one?', true],
  ['without the brother please, he is not funny', false],
  ['the ring one without the brother', false],
  ['all of them wide, without the brother. That is not funny', false],
  ['the short one has lost its charm, throw it out', false],
])('%j only tells what is missing: %s', (text, isSo) => {
  expect(tellsMissing(text)).toBe(isSo)
})
