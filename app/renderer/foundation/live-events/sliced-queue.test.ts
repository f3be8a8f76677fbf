/*
 * Checks that the queue keeps its order past a failing item, reports that failure once and stays
 * usable after being cleared.
 */
import { expect, test, vi } from 'vitest'

import { createSlicedQueue } from './sliced-queue.ts'

test('goes on after an item that cannot be handled', async () => {
  const reported = vi.spyOn(console, 'error').mockImplementation(() => {})
  const handled: number[] = []
  const queue = createSlicedQueue<number>((item) => {
    if (item === 2) throw new Error('two')
    handled.push(item)
  })
  for (const item of [1, 2, 3]) queue.push(item)
  await vi.waitFor(() => expect(handled).toEqual([1, 3]), 15_000)
  expect(reported).toHaveBeenCalledOnce()

  // Item 4 is cleared before its timer can run, so it is never handled.
  queue.push(4)
  queue.clear()
  queue.push(5)
  await vi.waitFor(() => expect(handled).toEqual([1, 3, 5]), 15_000)
  reported.mockRestore()
})
