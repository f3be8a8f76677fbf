import type { TraceChunk } from '../trace/index.ts'

export type NumberedChunk = { seq: number; chunk: TraceChunk }

/** A page that goes away can still send this much. */
const GROUP_BYTES = 65_536

const RECORD_HEAD_BYTES = 8

/** The content of a piece: for each chunk its number, its length and its bytes. */
export const encodeChunkBatch = (chunks: readonly NumberedChunk[]): Uint8Array<ArrayBuffer> => {
  const length = chunks.reduce((sum, { chunk }) => sum + RECORD_HEAD_BYTES + chunk.length, 0)
  const batch = new Uint8Array(length)
  const view = new DataView(batch.buffer)
  let at = 0
  for (const { seq, chunk } of chunks) {
    view.setUint32(at, seq, true)
    view.setUint32(at + 4, chunk.length, true)
    batch.set(chunk, at + RECORD_HEAD_BYTES)
    at += RECORD_HEAD_BYTES + chunk.length
  }
  return batch
}

/** The indexes of the chunks, in groups that a page can send while it is being hidden. */
export const groupChunksBySize = (sizes: readonly number[]): number[][] => {
  const groups: number[][] = []
  let bytes = 0
  sizes.forEach((size, index) => {
    if (groups.length === 0 || bytes + size > GROUP_BYTES) {
      groups.push([])
      bytes = 0
    }
    groups.at(-1)!.push(index)
    bytes += size
  })
  return groups
}
