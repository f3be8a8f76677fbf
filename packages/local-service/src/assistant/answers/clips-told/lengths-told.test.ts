import { expect, test } from 'vitest'

import type { Brief } from '../../../runs/brief.ts'
import { plannedLengthsTold } from './lengths-told.ts'

test('the clips of a plan are told to last as long as those that it makes, in whole seconds', () => {
  const result = (...lengthsMs: number[]) => ({
    aspect: '9:16',
    parts: lengthsMs.map((endMs) => ({ mediaId: 'talk', startMs: 0, endMs })),
  })
  const planOf = (...results: object[]) =>
    ({ format: { aspect: '9:16' }, media: ['talk'], outputs: results.length, results }) as unknown
  const told = (...results: object[]) => plannedLengthsTold(planOf(...results) as Brief)
  expect(told(result(14_900))).toBe('This plan makes a clip of 14 seconds.')
  expect(told(result(4_000, 8_900), result(61_000))).toBe(
    'This plan makes clips of 12 seconds and 1 minute 1 second: 1 minute 13 seconds together.',
  )
  expect(plannedLengthsTold({ ...(planOf() as Brief), outputs: 2 })).toBeUndefined()
})
