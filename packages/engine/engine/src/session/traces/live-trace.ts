/*
 * Streams the trace chunks of one session to the worker and acts on the notices that come back.
 * streamTrace registers a notice handler, a sealing timer and a chunk consumer, and then records
 * START. The state decides what passes: chunks are forwarded only while it is 'live' or 'marker',
 * and a single chunk passes as the marker.
 */
import { declareTraceEvents, flushTraceChunks, traceEvent } from '../../trace/index.ts'
import { handOver, seal, sendChunk, takeReadyPiece } from './open-pieces.ts'
import type { OpenPieces } from './open-pieces.ts'
import { createEndsRecorder } from './session-ends.ts'
import type { PostToWorker, SessionNotice, TracePage } from './trace-page.ts'

const SEAL_INTERVAL_MS = 30_000

const sessionTraceEvents = declareTraceEvents('session-trace', {
  START: traceEvent(),
  PROJECT_VERSION: traceEvent(),
  PROJECT_PATCH: traceEvent(),
  QUEUE_FULL: traceEvent(),
})

/** A session that the worker has been told of. */
export type LiveTrace = {
  /** When the queue is full, one last chunk, the marker, says so. */
  state: 'live' | 'stopping' | 'marker' | 'stopped'
  readonly open: OpenPieces
  stop: () => void
}

/**
 * The order matters. The first flush runs while the consumer ignores chunks, which clears out
 * earlier events, so the second one carries the marker event; the consumer then sets 'stopped'.
 */
const markQueueFull = (trace: LiveTrace, budget: number): void => {
  trace.state = 'stopping'
  flushTraceChunks()
  sessionTraceEvents.QUEUE_FULL({ budget })
  trace.state = 'marker'
  flushTraceChunks()
}

const takeNotice = (trace: LiveTrace, notice: SessionNotice): void => {
  if (notice.type === 'unavailable') return trace.stop()
  if (notice.type === 'next') {
    for (const piece of notice.pieces) trace.open.signed.set(piece.n, piece)
  }
  // Later notices would record events or seal pieces, so a version that arrives after 'full' is
  // dropped.
  if (trace.state !== 'live') return
  if (notice.type === 'full') markQueueFull(trace, notice.budget)
  if (notice.type === 'ready') takeReadyPiece(trace.open, notice)
  if (notice.type === 'version') sessionTraceEvents.PROJECT_VERSION({ hash: notice.hash })
  if (notice.type === 'patch') {
    sessionTraceEvents.PROJECT_PATCH({ from: notice.from, to: notice.to, patch: notice.patch })
  }
}

/** Answers whether the trace is live. */
export const flushWhileLive = ({ state }: LiveTrace): boolean => {
  if (state === 'live') flushTraceChunks()
  return state === 'live'
}

/**
 * The flush happens while the arguments are evaluated, so the last events are among the open
 * chunks before handOver closes them.
 */
export const handOverTrace = (trace: LiveTrace, type: 'flush' | 'end'): void =>
  handOver(trace.open, type, flushWhileLive(trace))

export const streamTrace = (page: TracePage, post: PostToWorker, sessionId: string): LiveTrace => {
  const trace: LiveTrace = {
    state: 'live',
    open: {
      page,
      post,
      sessionId,
      recordEnd: createEndsRecorder(sessionId),
      nextSeq: 0,
      chunks: [],
      pieceCount: 0,
      ready: new Map(),
      signed: new Map(),
    },
    // Uses `timer` and `stopConsuming`, which are assigned further down, so it works only once
    // both lines have run.
    stop() {
      trace.state = 'stopped'
      clearInterval(timer)
      stopConsuming()
      page.handlers.delete(sessionId)
    },
  }
  page.handlers.set(sessionId, (notice) => takeNotice(trace, notice))
  // Flushes first, so that the sealed piece holds the events up to this moment.
  const timer = setInterval(() => flushWhileLive(trace) && seal(trace.open), SEAL_INTERVAL_MS)
  const stopConsuming = page.consume((chunk) => {
    const isMarker = trace.state === 'marker'
    if (isMarker || trace.state === 'live') sendChunk(trace.open, chunk, isMarker)
    if (isMarker) trace.state = 'stopped'
  })
  // Recorded after the consumer is registered, so that its chunk reaches this session.
  sessionTraceEvents.START({ epochMs: Date.now() })
  return trace
}
