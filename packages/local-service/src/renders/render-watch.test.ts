import { expect, test, vi } from 'vitest'

import { watchRender } from './render-watch.ts'

test('a render lasts for as long as it moves, and ends once it stands still', async () => {
  vi.useFakeTimers()
  using watch = watchRender(new AbortController().signal)
  const onEnd = vi.fn()
  void watch.ended.then(onEnd)
  for (let minute = 0; minute < 3; minute++) {
    await vi.advanceTimersByTimeAsync(59_000)
    watch.touch()
  }
  expect(onEnd).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onEnd).toHaveBeenCalledWith({ failure: 'The render made no progress' })
  vi.useRealTimers()
})
