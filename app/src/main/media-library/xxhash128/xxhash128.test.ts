/*
 * Compares the streaming hash with hash-wasm's own XXH3 for lengths around each threshold, cut
 * into pieces of several sizes.
 */
import { createXXHash128 } from 'hash-wasm'
import { expect, test } from 'vitest'

import { createXxHash128 } from './index.ts'

const bytes = new Uint8Array(200_000)
// A fixed seed makes the same bytes in every run.
for (let index = 0, value = 7; index < bytes.length; index += 1) {
  value = (value * 1_103_515_245 + 12_345) % 2_147_483_648
  bytes[index] = value >> 16
}

/** The lengths at which the algorithm changes its ways, and those beside them. */
const LENGTHS = [0, 1, 16, 128, 240, 1024, 1088, 2048, 63_488, 65_536, 200_000].flatMap((length) =>
  [length - 1, length, length + 1].filter((near) => near >= 0 && near <= bytes.length),
)

test('agrees with the library for every kind of length, however the bytes arrive', async () => {
  const library = await createXXHash128()
  for (const length of LENGTHS) {
    const input = bytes.subarray(0, length)
    const expected = library.init().update(input).digest()
    // The first size feeds the input whole, and 63 stays just below a stripe.
    for (const pieceBytes of [length + 1, 1000, 63, 70_000]) {
      const hash = createXxHash128()
      const other = createXxHash128()
      for (let offset = 0; offset < length; offset += pieceBytes) {
        hash.update(input.subarray(offset, offset + pieceBytes))
        // A second hash, updated in between, would spoil the result if the shared memory carried
        // sums from one to the other.
        other.update(bytes)
      }
      expect(await hash.digest(), `${length} bytes in pieces of ${pieceBytes}`).toBe(expected)
    }
  }
})
