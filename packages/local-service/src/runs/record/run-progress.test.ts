import { expect, test } from 'vitest'

import { emptyProgress, expectEnd } from './run-progress.ts'

const BEGAN = '2026-01-01T00:00:00.000Z'

test.each([
  [0, 20, null],
  [9, 20, null],
  [20, 10, 30],
  [1, 90, 91],
])('after %i seconds, with %i left, a run tells %s as its end', (gone, left, end) => {
  const now = Date.parse(BEGAN) + gone * 1_000
  const progress = emptyProgress({ goal: 'CLIPS' } as Parameters<typeof emptyProgress>[0])
  const { expectedEndAt } = expectEnd(progress, { beganAt: BEGAN, now, remainingMs: left * 1_000 })
  const seconds = expectedEndAt && (Date.parse(expectedEndAt) - Date.parse(BEGAN)) / 1_000
  expect(seconds).toBe(end)
})
