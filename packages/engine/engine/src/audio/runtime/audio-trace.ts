/*
 * Declares the trace events under the name audio-main; three of them are declared as breaches of
 * the performance kind.
 */
import { declareTraceEvents, traceBreach, traceEvent } from '../../trace/index.ts'

export const audioTrace = declareTraceEvents('audio-main', {
  VOICE: traceEvent(),
  CHUNK_POST: traceEvent(),
  SAMPLE_SKIP: traceBreach('performance'),
  UNDERRUN: traceBreach('performance'),
  STATE: traceEvent(),
  VOICE_MOVED: traceEvent(),
  PCM_BUDGET_MINIMUM: traceBreach('performance'),
})
