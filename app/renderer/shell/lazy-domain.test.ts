import { expect, test } from 'vitest'

import type { Domain } from '../foundation/api/index.ts'
import { createLazyDomain } from './lazy-domain.ts'

test('the domain is built once, when it is first asked, and keeps its methods together', () => {
  class Built {
    config = 'settings'
    readConfig() {
      return this.config
    }
  }
  let built = 0
  const lazy = createLazyDomain(undefined, () => {
    built += 1
    return new Built() as unknown as Domain
  }) as unknown as Built
  expect(built).toBe(0)
  // Taken off the object, `readConfig` finds `this.config` only because the proxy has bound it.
  const { readConfig } = lazy
  expect(readConfig()).toBe('settings')
  expect(lazy.config).toBe('settings')
  expect(built).toBe(1)
})
