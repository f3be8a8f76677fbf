import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import { createXxHash128 } from './xxhash128/index.ts'

export const HASH_CHUNK_BYTES = 16 * 1024 * 1024
const HALF_CHUNK_BYTES = HASH_CHUNK_BYTES / 2

/** The xxHash128 digest of the whole content, as 32 lower-case hexadecimal digits. */
export type FileHasher = (path: string) => Promise<string>

/** Two reads at once are faster than one, since each copies on its own processor. */
const fill = async (chunk: Buffer, file: FileHandle, position: number): Promise<Buffer> => {
  const [first, second] = await Promise.all([
    file.read(chunk, 0, HALF_CHUNK_BYTES, position),
    file.read(chunk, HALF_CHUNK_BYTES, HALF_CHUNK_BYTES, position + HALF_CHUNK_BYTES),
  ])
  const isHalfFull = first.bytesRead === HALF_CHUNK_BYTES
  return chunk.subarray(0, first.bytesRead + (isHalfFull ? second.bytesRead : 0))
}

/** Hashes one file after another in the same memory. */
export const createFileHasher = (): FileHasher => {
  let chunk = Buffer.allocUnsafeSlow(HASH_CHUNK_BYTES)
  let nextChunk = Buffer.allocUnsafeSlow(HASH_CHUNK_BYTES)

  return async (path) => {
    const hash = createXxHash128()
    await using file = await open(path)
    let position = 0
    let filling = fill(chunk, file, position)
    for (;;) {
      const bytes = await filling
      if (bytes.length === 0) return hash.digest()
      position += bytes.length
      // The disk fills one piece while the other is hashed.
      filling = fill(nextChunk, file, position)
      hash.update(bytes)
      ;[chunk, nextChunk] = [nextChunk, chunk]
    }
  }
}

export const hashFile: FileHasher = (path) => createFileHasher()(path)
