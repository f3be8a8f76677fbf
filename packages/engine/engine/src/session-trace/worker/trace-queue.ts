/*
 * Keeps one session's queue in a file through a synchronous access handle. Frames are added at
 * length, and reading starts at sent, which moves forward as uploads succeed. The header stores
 * sent and sentPieces, while length comes from the file size on opening. A queue is made either by
 * newTraceQueue, which writes a fresh header, or by openTraceQueue, which resumes from the stored
 * one.
 */
import {
  contentStartOf,
  encodeFrame,
  numbersAsBytes,
  numbersIn,
  readFrame,
} from './trace-frames.ts'
import type { Bytes, ChunkFrame, Frame, FrameKind, SnapshotFrame } from './trace-frames.ts'

/** The file that holds a session's data until it is uploaded: a header, then frames. */

export const HEADER_BYTES = 16
const VERSION = 2

export type TraceQueue = ReturnType<typeof createTraceQueue>

const createTraceQueue = (
  file: FileSystemSyncAccessHandle,
  position: { length: number; sent: number; sentPieces: number },
) => {
  let { length, sent, sentPieces } = position

  const read = (at: number, count: number): Bytes => {
    const bytes = new Uint8Array(count)
    // A short read throws, so that missing bytes are not taken for zeros.
    if (file.read(bytes, { at }) !== count) throw new Error(`Trace queue ends before ${at + count}`)
    return bytes
  }

  const write = (at: number, bytes: Bytes): void => {
    if (file.write(bytes, { at }) !== bytes.length) throw new Error('Trace queue cannot be written')
    file.flush()
  }

  // Four numbers of four bytes each fill exactly the 16 header bytes.
  const writeHeader = (): void => write(0, numbersAsBytes([VERSION, sent, sentPieces, 0]))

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

    // Reads lazily from the sent mark and stops where no whole frame begins, so a caller that
    // breaks off early does not read the rest.
    *frames(): Generator<Frame, void> {
      let frame = readFrame(read, sent, length)
      while (frame) {
        yield frame
        frame = readFrame(read, frame.end, length)
      }
    },

    contentIn(frame: ChunkFrame | SnapshotFrame): Bytes {
      const at = contentStartOf(frame)
      return read(at, frame.end - at)
    },

    /** Gives the frame's place, or leaves the file as it was and throws. */
    append(kind: FrameKind, ...parts: Bytes[]): { start: number; end: number } {
      const start = length
      const frame = encodeFrame(kind, parts)
      try {
        write(start, frame)
      } catch (error) {
        // The rest of a torn frame must not be read as frames later.
        file.truncate(start)
        throw error
      }
      // Moved only after a complete write. A seal without payload, appended at 16, gives start 16
      // and end 21, as its head takes 5 bytes.
      length = start + frame.length
      return { start, end: length }
    },

    // The offset must be the end of a frame or of the header, because frames() starts parsing
    // there.
    markSent(upTo: number, pieces: number): void {
      sent = upTo
      sentPieces = pieces
      writeHeader()
    },

    // Leaves sent as it is, so a cut below it has to be followed by markSent, as emptyQueue does.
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
  // A sent mark inside the header or behind the end of the file cannot be the start of a frame;
  // one equal to the length means that everything was sent.
  if (version !== VERSION || sent < HEADER_BYTES || sent > length) return undefined
  return createTraceQueue(file, { length, sent, sentPieces })
}
