import { expect, test } from 'vitest'

import { staysBeside } from './versions-kept.ts'

test.each([
  ['The newsletter needs square ones. Can you also do the roof one in square?', true],
  ['And do the roof one square an all', true],
  ['next to the old one, in square', true],
  ['The videos sit next to the text in square boxes. Could you make this one square?', undefined],
  ['make it square, and also make the second one shorter', undefined],
])('what becomes of the old clip by “%s”: it stays %s', (text, isBeside) => {
  const there = { projectIds: ['roof', 'ring'], shapes: ['9:16', '9:16'] as const }
  const clip = { id: 'roof', ids: ['roof'], wanted: '1:1' as const }
  expect(staysBeside(text, { ...clip, there: { ...there, shapes: [...there.shapes] } })).toBe(
    isBeside,
  )
})
