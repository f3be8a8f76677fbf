/*
 * Checks the cause text that describeMainThreadStall gives for hand-made pass times and long
 * tasks, all measured from 0.
 */
import { expect, test } from 'vitest'

import { describeMainThreadStall, notePassStart } from './main-thread.ts'

test.each([
  [[0, 16, 32], [], 999, 'wait 999 ms; main thread free and frames on time'],
  [
    [0, 200],
    [],
    1000,
    'wait 1.00 s; host stalled 200 ms (no frame while the main thread was free)',
  ],
  [
    [0, 200],
    [{ start: 10, end: 180 }],
    100,
    'wait 100 ms; main thread blocked 90 ms (longest task 170 ms)',
  ],
  [
    [0, 200, 61_000],
    [{ start: 10, end: 180 }],
    100,
    'wait 100 ms; main thread free and frames on time',
  ],
])('passes at %j with the tasks %j are explained', (passes, tasks, until, cause) => {
  // The observer hands over no records, so only the listed tasks count; its presence keeps the
  // words on unobservable long tasks out of the cause.
  const mainThread = { tasks, passGaps: [], observer: { takeRecords: () => [], disconnect() {} } }
  for (const at of passes) notePassStart(mainThread, at)
  expect(describeMainThreadStall({ mainThread }, 'wait', 0, until).cause).toBe(cause)
})
