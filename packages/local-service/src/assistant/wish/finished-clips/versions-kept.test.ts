/*
 * Pins when a clip stays next to a further version of it, first by asking for the verdict
 * directly, then by running whole conversations and reading the flag on the planned clips.
 */
import { expect, test } from 'vitest'

import { converse } from '../../../judged/converse.ts'
import { staysBeside } from './versions-kept.ts'

test.each([
  ['The newsletter needs square ones. Can you also do the roof one in square?', true],
  ['And do the roof one square an all', true],
  ['next to the old one, in square', true],
  ['The videos sit next to the text in square boxes. Could you make this one square?', undefined],
  ['make it square, and also make the second one shorter', undefined],
])('what becomes of the old clip by “%s”: it stays %s', (text, isBeside) => {
  // Neither clip is square yet, so "roof one in square" cannot be read as bringing it in line with
  // the others, and "also" counts as a further version.
  const there = { projectIds: ['roof', 'ring'], shapes: ['9:16', '9:16'] as const }
  const clip = { id: 'roof', ids: ['roof'], wanted: '1:1' as const }
  expect(staysBeside(text, { ...clip, there: { ...there, shapes: [...there.shapes] } })).toBe(
    isBeside,
  )
})

// Places count from zero: "the last two" of three clips gives 1 and 2, hence result-1 and
// result-2.
test.each([
  ['The last two, but as squares, and leave the tall ones where they are', [1, 2]],
  ['a wide version of the second one, and throw the first one away', [1]],
  ['I need the second one additionally in square', [1]],
  ['another version of the first one, square', [0]],
  ['a second version of the last one, shorter', [2]],
  ['make the first one wide, and a square version of the last one', [2]],
  ['make the second one wide and leave the first', []],
  ['the first one also as a short version', [0]],
])('“%s” makes a further one beside the clips %j', (wish, beside) => {
  const { brief } = converse(['3 clips', 'start', wish])
  const kept = brief!.clips!.filter(({ isBeside }) => isBeside)
  expect(kept.map(({ projectId }) => projectId)).toEqual(beside.map((at) => `result-${at}`))
})
