/*
 * Runs the reload guard with its own event target, storage, clock and reload counter, so the
 * ten-second window is checked without a real page or real waiting.
 */
import { expect, test } from 'vitest'

import { installStaleBuildReloadGuard } from './stale-build.ts'

test('a part that cannot be loaded reloads the page at most once in ten seconds', () => {
  const target = new EventTarget()
  const entries = new Map<string, string>()
  // Starts well above zero because a missing stored time counts as 0: a clock below 10,000 would
  // hold back even the first reload.
  let time = 1_000_000
  let reloads = 0
  installStaleBuildReloadGuard({
    target,
    storage: () =>
      ({
        getItem: (key: string) => entries.get(key) ?? null,
        setItem: (key: string, value: string) => void entries.set(key, value),
      }) as Storage,
    now: () => time,
    reload: () => void (reloads += 1),
  })
  const fail = () => target.dispatchEvent(new Event('vite:preloadError'))

  fail()
  expect(reloads).toBe(1)
  time += 9_999
  fail()
  expect(reloads).toBe(1)
  time += 1
  fail()
  expect(reloads).toBe(2)
})
