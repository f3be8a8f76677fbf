/*
 * Computes a file's 128-bit XXHash as hex text by feeding the hasher one piece after another.
 * Pieces come from the file's stream or, without one, from 16 MiB slices. They must arrive in file
 * order, but where they are cut does not affect the digest.
 */
import { createXXHash128 } from 'hash-wasm'

const HASH_SLICE_BYTES = 16_777_216

type HashableFile = Pick<Blob, 'size' | 'slice'> & Partial<Pick<Blob, 'stream'>>

/** The digest by which uploads and local media are known, without ever holding the whole file. */
export async function hashFileContent(
  file: HashableFile,
  onProgress: (hashedFraction: number) => void = () => {},
): Promise<string> {
  const hasher = await createXXHash128()
  let hashedBytes = 0
  // An empty file is not read at all, so no progress is reported and nothing is divided by a size
  // of 0.
  for await (const piece of file.size === 0 ? [] : piecesOf(file)) {
    hasher.update(piece)
    hashedBytes += piece.length
    onProgress(hashedBytes / file.size)
  }
  return hasher.digest('hex')
}

async function* piecesOf(file: HashableFile): AsyncGenerator<Uint8Array> {
  if (file.stream) {
    const reader = file.stream().getReader()
    try {
      for (let read = await reader.read(); !read.done; read = await reader.read()) {
        if (read.value.length > 0) yield read.value
      }
    } finally {
      // Also runs when hashing or a progress callback throws, since leaving the loop early closes
      // this generator.
      reader.releaseLock()
    }
    return
  }
  for (let start = 0; start < file.size; start += HASH_SLICE_BYTES) {
    const slice = file.slice(start, Math.min(start + HASH_SLICE_BYTES, file.size))
    yield new Uint8Array(await slice.arrayBuffer())
  }
}
