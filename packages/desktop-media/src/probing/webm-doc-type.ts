import { open } from 'node:fs/promises'

const HEADER_BYTES = 256
const DOC_TYPE_ID = Buffer.from([0x42, 0x82])

/** ffprobe has one name for WebM and Matroska; only the file's own header tells them apart. */
export const hasWebmDocType = async (path: string): Promise<boolean> => {
  await using file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(HEADER_BYTES), 0, HEADER_BYTES, 0)
  const at = buffer.indexOf(DOC_TYPE_ID)
  if (at === -1) return false
  const sizeAt = at + DOC_TYPE_ID.length
  // The leading zeros of a size's first byte say how many more bytes it has.
  const textAt = sizeAt + Math.clz32(buffer[sizeAt] ?? 0) - 23
  return buffer.toString('latin1', textAt, textAt + 4) === 'webm'
}
