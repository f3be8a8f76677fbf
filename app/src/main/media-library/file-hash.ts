import { open } from 'node:fs/promises'

import { createXXHash128 } from 'hash-wasm'

export const HASH_CHUNK_BYTES = 16 * 1024 * 1024

/** The xxHash128 digest of the whole content, as 32 lower-case hexadecimal digits. */
export type FileHasher = (path: string) => Promise<string>

/** Hashes one file after another in the same memory. */
export const createFileHasher = (): FileHasher => {
  const hashing = createXXHash128()
  let chunk = Buffer.allocUnsafeSlow(HASH_CHUNK_BYTES)
  let nextChunk = Buffer.allocUnsafeSlow(HASH_CHUNK_BYTES)

  return async (path) => {
    const hasher = (await hashing).init()
    await using file = await open(path)
    let reading = file.read(chunk)
    for (;;) {
      const { bytesRead } = await reading
      if (bytesRead === 0) return hasher.digest()
      // The disk fills one piece while the other is hashed.
      reading = file.read(nextChunk)
      hasher.update(chunk.subarray(0, bytesRead))
      ;[chunk, nextChunk] = [nextChunk, chunk]
    }
  }
}

export const hashFile: FileHasher = (path) => createFileHasher()(path)
