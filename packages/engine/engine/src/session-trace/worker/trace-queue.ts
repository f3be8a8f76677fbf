/** The file that holds a session's data until it is uploaded: a header, then frames. */

export const HEADER_BYTES = 16
const VERSION = 2
/** Payload length and kind. */
export const FRAME_HEAD_BYTES = 5
const SEQ_BYTES = 4
const HASH_BYTES = 64

const KINDS = { chunk: 1, snapshot: 2, seal: 3, 'seal with ends': 4 }
type FrameKind = keyof typeof KINDS

/** `start` and `end` are offsets in the file. */
export type Frame = { start: number; end: number } & (
  | { type: 'chunk'; seq: number }
  | { type: 'snapshot'; hash: string }
  /** `ends` are the numbers of the chunks that begin a further piece. */
  | { type: 'seal'; ends: number[] }
)
export type ChunkFrame = Extract<Frame, { type: 'chunk' }>
export type SnapshotFrame = Extract<Frame, { type: 'snapshot' }>

export type TraceQueue = ReturnType<typeof createTraceQueue>

type Bytes = Uint8Array<ArrayBuffer>

export const numbersAsBytes = (numbers: readonly number[]): Bytes => {
  const bytes = new Uint8Array(4 * numbers.length)
  const view = new DataView(bytes.buffer)
  numbers.forEach((number, index) => view.setUint32(4 * index, number, true))
  return bytes
}

const numbersIn = (bytes: Bytes): number[] => {
  const view = new DataView(bytes.buffer)
  return Array.from({ length: bytes.length >> 2 }, (_, index) => view.getUint32(4 * index, true))
}

const createTraceQueue = (
  file: FileSystemSyncAccessHandle,
  position: { length: number; sent: number; sentPieces: number },
) => {
  let { length, sent, sentPieces } = position

  const read = (at: number, count: number): Bytes => {
    const bytes = new Uint8Array(count)
    if (file.read(bytes, { at }) !== count) throw new Error(`Trace queue ends before ${at + count}`)
    return bytes
  }

  const write = (at: number, bytes: Bytes): void => {
    if (file.write(bytes, { at }) !== bytes.length) throw new Error('Trace queue cannot be written')
    file.flush()
  }

  const writeHeader = (): void => write(0, numbersAsBytes([VERSION, sent, sentPieces, 0]))

  /** Undefined where no whole frame begins. */
  const frameAt = (start: number): Frame | undefined => {
    const payload = start + FRAME_HEAD_BYTES
    if (payload > length) return undefined
    const head = read(start, FRAME_HEAD_BYTES)
    const payloadBytes = numbersIn(head)[0]!
    const end = payload + payloadBytes
    if (end > length) return undefined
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

  return {
    get length() {
      return length
    },
    get sent() {
      return sent
    },
    get sentPieces() {
      return sentPieces
    },
    writeHeader,

    *frames(): Generator<Frame, void> {
      for (let frame = frameAt(sent); frame; frame = frameAt(frame.end)) yield frame
    },

    chunkIn: ({ start, end }: ChunkFrame): Bytes => {
      const at = start + FRAME_HEAD_BYTES + SEQ_BYTES
      return read(at, end - at)
    },

    snapshotIn: ({ start, end }: SnapshotFrame): Bytes => {
      const at = start + FRAME_HEAD_BYTES + HASH_BYTES
      return read(at, end - at)
    },

    /** Gives the frame's place, or leaves the file as it was and throws. */
    append(kind: FrameKind, ...parts: Bytes[]): { start: number; end: number } {
      const start = length
      const payloadBytes = parts.reduce((sum, part) => sum + part.length, 0)
      const frame = new Uint8Array(FRAME_HEAD_BYTES + payloadBytes)
      frame.set(numbersAsBytes([payloadBytes]))
      frame[FRAME_HEAD_BYTES - 1] = KINDS[kind]
      let at = FRAME_HEAD_BYTES
      for (const part of parts) {
        frame.set(part, at)
        at += part.length
      }
      try {
        write(start, frame)
      } catch (error) {
        // The rest of a torn frame must not be read as frames later.
        file.truncate(start)
        throw error
      }
      length = start + frame.length
      return { start, end: length }
    },

    markSent(upTo: number, pieces: number): void {
      sent = upTo
      sentPieces = pieces
      writeHeader()
    },

    cutTo(end: number): void {
      length = end
      file.truncate(end)
    },

    close: () => file.close(),
  }
}

export const newTraceQueue = (file: FileSystemSyncAccessHandle): TraceQueue => {
  const queue = createTraceQueue(file, { length: HEADER_BYTES, sent: HEADER_BYTES, sentPieces: 0 })
  queue.writeHeader()
  return queue
}

/** Undefined for what is no queue of this version. */
export const openTraceQueue = (file: FileSystemSyncAccessHandle): TraceQueue | undefined => {
  const length = file.getSize()
  const header = new Uint8Array(HEADER_BYTES)
  if (length < HEADER_BYTES || file.read(header, { at: 0 }) !== HEADER_BYTES) return undefined
  const [version, sent, sentPieces] = numbersIn(header) as [number, number, number]
  if (version !== VERSION || sent < HEADER_BYTES || sent > length) return undefined
  return createTraceQueue(file, { length, sent, sentPieces })
}
