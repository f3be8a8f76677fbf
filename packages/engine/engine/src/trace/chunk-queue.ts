/*
 * Passes finished chunks straight to the consumer, or queues them within the device's trace budget
 * until a consumer is set or takeQueuedChunks empties the queue. queuedBytes must equal the byte
 * lengths in the queue, so the two are reset together.
 */
import { getDeviceBudgets } from '../device/index.ts'
import type { TraceChunk } from './trace-chunk.ts'

export type TraceConsumer = (chunk: TraceChunk) => void

let consumer: TraceConsumer | undefined
let queue: TraceChunk[] = []
let queuedBytes = 0
let droppedChunks = 0

const hand = (chunk: TraceChunk, to: TraceConsumer): void => {
  try {
    to(chunk)
  } catch (error) {
    console.error('[trace] chunk consumer failed', error)
  }
}

const dropOldest = (): void => {
  const budget = getDeviceBudgets().cpu.traceBuffer
  // With a budget of 100 bytes, a third chunk of 40 pushes out the first and leaves 80; a single
  // chunk above the budget goes too.
  while (queuedBytes > budget && queue.length > 0) {
    queuedBytes -= queue.shift()!.byteLength
    droppedChunks += 1
  }
}

export const deliverChunk = (chunk: TraceChunk): void => {
  if (consumer) {
    hand(chunk, consumer)
    return
  }
  queue.push(chunk)
  queuedBytes += chunk.byteLength
  dropOldest()
}

/** Hands the waiting chunks over in order; without a consumer, chunks wait within their budget. */
export const setTraceConsumer = (next: TraceConsumer | undefined): void => {
  consumer = next
  if (!next) return
  // The queue is emptied before the handover, so a consumer that calls takeQueuedChunks meanwhile
  // does not get these chunks twice.
  const waiting = queue
  queue = []
  queuedBytes = 0
  for (const chunk of waiting) hand(chunk, next)
}

export const takeQueuedChunks = (): { chunks: TraceChunk[]; dropped: number } => {
  const taken = { chunks: queue, dropped: droppedChunks }
  queue = []
  queuedBytes = 0
  droppedChunks = 0
  return taken
}
