/*
 * Declares the events of the 'video' trace in one table, whose keys the reporting code uses. Two
 * of them are counters, and FRAME_BUDGET_MINIMUM is the only one declared as a breach, under
 * 'performance'.
 */
import { declareTraceEvents, traceBreach, traceEvent } from '../trace/index.ts'

export const videoTrace = declareTraceEvents('video', {
  DECODER: traceEvent(),
  DECODER_ASSIGN: traceEvent(),
  REQUEST: traceEvent(),
  PULL: traceEvent(),
  PULL_STOP: traceEvent(),
  RANGE_READ: traceEvent(),
  DECODE_SUBMIT: traceEvent(),
  DECODE_OUTPUT: traceEvent(),
  DECODE_OUT_OF_ORDER: traceEvent(),
  DECODE_ERROR: traceEvent(),
  DECODER_POOL_WAIT: traceEvent(),
  DECODER_SOFTWARE: traceEvent(),
  DECODER_RECLAIMED: traceEvent(),
  DECODER_FAILED: traceEvent(),
  COPY_MADE: traceEvent(),
  STORE_EVICT: traceEvent({ phase: 'counter' }),
  LOOKAHEAD_DEFERRED: traceEvent({ phase: 'counter' }),
  FRAME_BUDGET_MINIMUM: traceBreach('performance'),
})
