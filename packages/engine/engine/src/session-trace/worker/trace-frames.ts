/** The frames of a session's queue: the length of a payload, its kind, and the payload itself. */

export type Bytes = Uint8Array<ArrayBuffer>

/** `start` and `end` are offsets in the file. */
export type Frame = { start: number; end: number } & (
  | { type: 'chunk'; seq: number }
  | { type: 'snapshot'; hash: string }
  /** `ends` are the numbers of the chunks that begin a further piece. */
  | { type: 'seal'; ends: number[] }
)
export type ChunkFrame = Extract<Frame, { type: 'chunk' }>
export type SnapshotFrame = Extract<Frame, { type: 'snapshot' }>

/** Payload length and kind. */
export const FRAME_HEAD_BYTES = 5
const SEQ_BYTES = 4
const HASH_BYTES = 64

const KINDS = { chunk: 1, snapshot: 2, seal: 3, 'seal with ends': 4 }
export type FrameKind = keyof typeof KINDS

export const numbersAsBytes = (numbers: readonly number[]): Bytes => {
  const bytes = new Uint8Array(4 * numbers.length)
  const view = new DataView(bytes.buffer)
  numbers.forEach((number, index) => view.setUint32(4 * index, number, true))
  return bytes
}

export const numbersIn = (bytes: Bytes): number[] => {
  const view = new DataView(bytes.buffer)
  return Array.from({ length: bytes.length >> 2 }, (_, index) => view.getUint32(4 * index, true))
}

export const encodeFrame = (kind: FrameKind, parts: readonly Bytes[]): Bytes => {
  const payloadBytes = parts.reduce((sum, part) => sum + part.length, 0)
  const frame = new Uint8Array(FRAME_HEAD_BYTES + payloadBytes)
  frame.set(numbersAsBytes([payloadBytes]))
  frame[FRAME_HEAD_BYTES - 1] = KINDS[kind]
  let at = FRAME_HEAD_BYTES
  for (const part of parts) {
    frame.set(part, at)
    at += part.length
  }
  return frame
}

/** Undefined where no whole frame begins. */
export const readFrame = (
  read: (at: number, count: number) => Bytes,
  start: number,
  fileLength: number,
): Frame | undefined => {
  const payload = start + FRAME_HEAD_BYTES
  if (payload > fileLength) return undefined
  const head = read(start, FRAME_HEAD_BYTES)
  const payloadBytes = numbersIn(head)[0]!
  const end = payload + payloadBytes
  if (end > fileLength) return undefined
  switch (head[FRAME_HEAD_BYTES - 1]) {
    case KINDS.chunk:
      if (payloadBytes < SEQ_BYTES) return undefined
      return { type: 'chunk', start, end, seq: numbersIn(read(payload, SEQ_BYTES))[0]! }
    case KINDS.snapshot:
      if (payloadBytes < HASH_BYTES) return undefined
      return {
        type: 'snapshot',
        start,
        end,
        hash: new TextDecoder().decode(read(payload, HASH_BYTES)),
      }
    case KINDS['seal with ends']:
      return { type: 'seal', start, end, ends: numbersIn(read(payload, payloadBytes)) }
    default:
      return { type: 'seal', start, end, ends: [] }
  }
}

/** Where the trace or the project itself begins, behind its number or hash. */
export const contentStartOf = ({ type, start }: ChunkFrame | SnapshotFrame): number =>
  start + FRAME_HEAD_BYTES + (type === 'chunk' ? SEQ_BYTES : HASH_BYTES)
