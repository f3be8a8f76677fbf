import type { FileHandle } from 'node:fs/promises'

export type EditSegment = {
  durationMs: number
  /** Where the piece begins, in units of its track; -1 shows nothing. */
  mediaTime: number
}

const boxOf = (type: string, ...parts: Buffer[]): Buffer => {
  const body = Buffer.concat(parts)
  const header = Buffer.alloc(8)
  header.writeUInt32BE(body.length + 8, 0)
  header.write(type, 4, 'latin1')
  return Buffer.concat([header, body])
}

/** The units of time that the movie's own lengths are given in, a second. */
const timescaleOf = (index: Buffer): number => index.readUInt32BE(index.indexOf('mvhd') + 16)

const editListOf = (segments: readonly EditSegment[], timescale: number): Buffer => {
  const head = Buffer.alloc(8)
  head.writeUInt32BE(segments.length, 4)
  const entries = segments.map(({ durationMs, mediaTime }) => {
    const entry = Buffer.alloc(12)
    entry.writeUInt32BE((durationMs / 1000) * timescale, 0)
    entry.writeInt32BE(mediaTime, 4)
    entry.writeUInt16BE(1, 8)
    return entry
  })
  return boxOf('edts', boxOf('elst', head, ...entries))
}

const CONTAINERS = new Set(['moov', 'trak'])

const rewrite = (boxes: Buffer, edits: Buffer): Buffer => {
  const parts: Buffer[] = []
  for (let offset = 0; offset < boxes.length;) {
    const size = boxes.readUInt32BE(offset)
    const type = boxes.toString('latin1', offset + 4, offset + 8)
    const box = boxes.subarray(offset, offset + size)
    if (type === 'edts') parts.push(edits)
    else if (CONTAINERS.has(type)) parts.push(boxOf(type, rewrite(box.subarray(8), edits)))
    else parts.push(box)
    offset += size
  }
  return Buffer.concat(parts)
}

/** The index must be the file's last box, so that no sample moves when the index grows. */
export const replaceEditLists = async (
  file: FileHandle,
  segments: readonly EditSegment[],
): Promise<void> => {
  const bytes = await file.readFile()
  let offset = 0
  while (bytes.toString('latin1', offset + 4, offset + 8) !== 'moov') {
    offset += bytes.readUInt32BE(offset)
  }
  const movie = bytes.subarray(offset)
  const index = rewrite(movie, editListOf(segments, timescaleOf(movie)))
  await file.write(index, 0, index.length, offset)
}
