/*
 * Walks the boxes of an MP4 file by reading their headers alone, so large bodies are skipped.
 * `boxesOf` lists the boxes in a byte range, and `findBox` applies it level by level along a path
 * of types.
 */
import type { FileHandle } from 'node:fs/promises'

export type Box = { type: string; offset: number; start: number; end: number }

/**
 * Returns fewer bytes than asked for at the end of the file.
 */
export const read = async (file: FileHandle, start: number, length: number): Promise<Buffer> => {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, start)
  return buffer.subarray(0, bytesRead)
}

/** Ends quietly at the first thing that is no box: ffprobe has the last word on damaged files. */
export async function* boxesOf(file: FileHandle, start: number, end: number): AsyncGenerator<Box> {
  for (let offset = start; offset + 8 <= end;) {
    const header = await read(file, offset, 16)
    if (header.length < 8) return
    const shortSize = header.readUInt32BE(0)
    // A size of 1 means the real one follows in 64 bits, making the header 16 bytes.
    const isLong = shortSize === 1 && header.length === 16
    const size = isLong ? Number(header.readBigUInt64BE(8)) : shortSize
    const bodyStart = offset + (isLong ? 16 : 8)
    // Size 0 reaches to the end of the range; size 24 at offset 100 gives a body from 108 to 124.
    const boxEnd = size === 0 ? end : offset + size
    // Refusing sizes smaller than the header also keeps the loop moving forward.
    if (boxEnd < bodyStart || boxEnd > end) return
    yield { type: header.toString('latin1', 4, 8), offset, start: bodyStart, end: boxEnd }
    offset = boxEnd
  }
}

export const findBox = async (
  file: FileHandle,
  parent: Box,
  ...path: string[]
): Promise<Box | undefined> => {
  const [type, ...rest] = path
  if (type === undefined) return parent
  for await (const box of boxesOf(file, parent.start, parent.end)) {
    // Only the first box of a type is searched; later siblings are not tried.
    if (box.type === type) return findBox(file, box, ...rest)
  }
  return undefined
}
