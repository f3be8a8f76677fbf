import { open } from 'node:fs/promises'

import { createXXHash128 } from 'hash-wasm'

export const HASH_CHUNK_BYTES = 16 * 1024 * 1024

/** The xxHash128 digest of the whole content, as 32 lower-case hexadecimal digits. */
export const hashFile = async (path: string): Promise<string> => {
  const hasher = await createXXHash128()
  await using file = await open(path)
  const { size } = await file.stat()
  const chunkBytes = Math.min(Math.max(size, 1), HASH_CHUNK_BYTES)
  const read = (chunk: Buffer<ArrayBuffer>) => file.read(chunk, 0, chunkBytes)

  // The disk fills one piece while the other is hashed.
  let reading = read(Buffer.allocUnsafeSlow(chunkBytes))
  let spare = size > chunkBytes ? Buffer.allocUnsafeSlow(chunkBytes) : undefined
  for (;;) {
    const { bytesRead, buffer } = await reading
    if (bytesRead === 0) return hasher.digest()
    reading = read(spare ?? Buffer.allocUnsafeSlow(chunkBytes))
    hasher.update(buffer.subarray(0, bytesRead))
    spare = buffer
  }
}
