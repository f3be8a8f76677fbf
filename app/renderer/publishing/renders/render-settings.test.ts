import { expect, test } from 'vitest'

import { normalizeRenderFps } from './render-settings.ts'

test.each([
  [undefined, 30],
  [24, 30],
  [59.94, 30],
  [60, 60],
  [120, 60],
])('a rate of %s is rendered at %s, which the service offers', (fps, offered) => {
  expect(normalizeRenderFps(fps)).toBe(offered)
})
