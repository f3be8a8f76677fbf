import { readFile } from 'node:fs/promises'

import type { ByteSource } from '../bytes/index.ts'

/** A file of this computer as the engine reads media, for tests in Node. */
export const fileSource = async (path: string): Promise<ByteSource & { size: number }> => {
  const bytes = new Uint8Array(await readFile(path))
  return bytesSource(path, bytes)
}

export const bytesSource = (id: string, bytes: Uint8Array): ByteSource & { size: number } => ({
  id,
  size: bytes.length,
  read: async ({ offset, length }) => bytes.slice(offset, offset + length),
})
