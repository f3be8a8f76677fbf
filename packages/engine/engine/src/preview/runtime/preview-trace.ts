/*
 * Declares the trace events of drawing and of transport in two groups, where breaches, unlike
 * plain events, also carry a class such as correctness or performance.
 */
import { declareTraceEvents, traceBreach, traceEvent } from '../../trace/index.ts'

export const drawTrace = declareTraceEvents('draw', {
  DRAW: traceEvent(),
  NEED: traceEvent(),
  PRESENT: traceEvent(),
  STILL_EVICT: traceEvent(),
  PRESENT_ERROR: traceBreach('correctness', { cause: 'presentation', sourceKind: 'none' }),
  SOURCE_MISMATCH: traceBreach('correctness', { cause: 'source', sourceKind: 'video' }),
  SOURCE_SKIP: traceBreach('performance', 'args'),
  SHARED_PRESENT_STALL: traceBreach('performance', 'args'),
})

/**
 * Both buffer-hold events name the same slice, one as its begin and one as its end, so the name
 * has to change in both.
 */
export const transportTrace = declareTraceEvents('transport', {
  TRANSPORT: traceEvent(),
  TICK: traceEvent(),
  CLOCK_CORRECTED: traceEvent(),
  OUTPUT_RESTART: traceEvent(),
  BUFFER_HOLD_BEGIN: traceBreach('performance', 'args', { phase: 'begin', slice: 'buffer-hold' }),
  BUFFER_HOLD_END: traceBreach('performance', undefined, { phase: 'end', slice: 'buffer-hold' }),
  PLAYBACK_STALLED: traceBreach('correctness', 'args'),
})
