/*
 * Declares the text trace events: a plain one and a correctness breach.
 */
import { declareTraceEvents, traceBreach, traceEvent } from '../../trace/index.ts'

export const textTrace = declareTraceEvents('text', {
  DRAW: traceEvent(),
  SCHEDULED_ANIMATION_ISSUE: traceBreach('correctness', { cause: 'text', sourceKind: 'text' }),
})
