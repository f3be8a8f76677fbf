import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import { createTurns } from '@kavrix/desktop-media'
import { createXXHash128 } from 'hash-wasm'

export const HASH_CHUNK_BYTES = 16 * 1024 * 1024
const HALF_CHUNK_BYTES = HASH_CHUNK_BYTES / 2

const FILES_HASHED_AT_ONCE = 3

type FileHasher = (path: string) => Promise<string>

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
const createFileHasher = async (): Promise<FileHasher> => {
  const hash = await createXXHash128()
  let chunk = Buffer.allocUnsafeSlow(HASH_CHUNK_BYTES)
  let nextChunk = Buffer.allocUnsafeSlow(HASH_CHUNK_BYTES)

  return async (path) => {
    hash.init()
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

const takeTurn = createTurns(FILES_HASHED_AT_ONCE)
const idleHashers: FileHasher[] = []
let filesToHash = 0

/** The xxHash128 digest of the whole content, as 32 lower-case hexadecimal digits. */
export const hashFile: FileHasher = async (path) => {
  filesToHash += 1
  try {
    return await takeTurn(async () => {
      const hashNow = idleHashers.pop() ?? (await createFileHasher())
      try {
        return await hashNow(path)
      } finally {
        idleHashers.push(hashNow)
      }
    })
  } finally {
    filesToHash -= 1
    // Their memory is only worth keeping from one file to the next.
    if (filesToHash === 0) idleHashers.length = 0
  }
}
