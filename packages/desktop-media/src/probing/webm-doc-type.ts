import { open } from 'node:fs/promises'

const HEADER_BYTES = 64
const DOC_TYPE_ID = Buffer.from([0x42, 0x82])

/**
 * ffprobe has one name for WebM and Matroska; only the file's own header tells them apart. The engine
 * looks no further into it either, and takes texts that are padded but no longer ones.
 */
export const hasWebmDocType = async (path: string): Promise<boolean> => {
  await using file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(HEADER_BYTES), 0, HEADER_BYTES, 0)
  const at = buffer.indexOf(DOC_TYPE_ID)
  const size = at === -1 ? 0 : (buffer[at + DOC_TYPE_ID.length] ?? 0)
  const textAt = at + DOC_TYPE_ID.length + 1
  // Larger sizes have no highest bit in their first byte.
  const text = buffer.toString('latin1', textAt, textAt + (size & 0x7f))
  return size >= 0x80 && text.replace(/\0+$/, '') === 'webm'
}
