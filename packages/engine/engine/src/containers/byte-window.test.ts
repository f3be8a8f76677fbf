import { expect, test } from 'vitest'

import { createRangeRuntime, disposeRangeRuntime } from '../bytes/index.ts'
import type { ByteSource } from '../bytes/index.ts'
import { createByteWindow } from './byte-window.ts'
import { createRandom } from './testing/random.ts'

const SIZE = 9_000_000
const byteAt = (offset: number): number => (offset * 7 + (offset >> 12)) % 251

test.each([1, 2, 3, 4])('reads that overlap each get their own bytes (%i)', async (seed) => {
  const random = createRandom(seed)
  let failures = 3
  const source: ByteSource = {
    id: `window ${seed}`,
    size: SIZE,
    async read({ offset, length }) {
      await new Promise((resolve) => setTimeout(resolve, random(3)))
      if (failures > 0 && random(4) === 0) {
        failures -= 1
        throw new Error('damaged')
      }
      return Uint8Array.from({ length }, (_, index) => byteAt(offset + index))
    },
  }
  const runtime = createRangeRuntime()
  const window = createByteWindow(runtime, source, SIZE)
  let at = 0
  const reads = Array.from({ length: 80 }, async () => {
    at = random(5) === 0 ? random(SIZE - 400_000) : Math.min(at + random(300_000), SIZE - 400_000)
    const offset = at
    const length = 1 + random(400_000)
    const bytes = await window.read(offset, length).catch(() => undefined)
    const ends = bytes && [bytes.length, bytes[0], bytes.at(-1)]
    if (ends) expect(ends).toEqual([length, byteAt(offset), byteAt(offset + length - 1)])
    return ends !== undefined
  })
  expect((await Promise.all(reads)).filter(Boolean).length).toBeGreaterThan(40)
  disposeRangeRuntime(runtime)
})
