/** Records of the audio thread: eight numbers each, written without allocating, sent in batches. */

export const TRACE = {
  silenceBegin: 0,
  silenceEnd: 1,
  chunkReceived: 2,
  endReceived: 3,
  renderGap: 4,
  hold: 5,
  resume: 6,
} as const

export type TraceCode = (typeof TRACE)[keyof typeof TRACE]

/**
 * A ring of fixed size: when it is full, a new record takes the place of the oldest one.
 */
export type TraceRing = {
  write(code: TraceCode, frame: number, ...args: number[]): void
  flush(port: MessagePort | undefined): void
}

const RECORD_VALUES = 8
/**
 * Code, sequence and frame come first, which leaves five places for arguments.
 */
const FIRST_ARGUMENT = 3

/** One order for the records of all processors. */
let sequence = 0

export const createTraceRing = (capacity: number): TraceRing => {
  const values = new Float64Array(capacity * RECORD_VALUES)
  let next = 0
  let count = 0
  return {
    write(code, frame, ...args) {
      const at = next * RECORD_VALUES
      // The place may hold an older record with more arguments, which would otherwise show
      // through.
      values.fill(0, at, at + RECORD_VALUES)
      values[at] = code
      values[at + 1] = sequence
      values[at + 2] = frame
      args.forEach((argument, index) => {
        values[at + FIRST_ARGUMENT + index] = argument
      })
      sequence += 1
      next = (next + 1) % capacity
      count = Math.min(count + 1, capacity)
    },
    flush(port) {
      // Without a port the records stay for a later flush.
      if (!port || count === 0) return
      // The oldest record lies `count` places behind `next`, around the end if need be: with
      // capacity 64, next 3 and count 10 it is at 57.
      const first = (next - count + capacity) % capacity
      const ordered = new Float64Array(count * RECORD_VALUES)
      for (let record = 0; record < count; record += 1) {
        const at = ((first + record) % capacity) * RECORD_VALUES
        ordered.set(values.subarray(at, at + RECORD_VALUES), record * RECORD_VALUES)
      }
      count = 0
      // The ordered copy is transferred, so the ring keeps its own memory and goes on writing.
      port.postMessage({ type: 'trace-batch', buffer: ordered.buffer }, [ordered.buffer])
    },
  }
}
