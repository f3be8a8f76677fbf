export { declareTraceEvents, traceBreach, traceEvent } from './events.ts'
export type { TraceEmitter } from './events.ts'
export {
  declareExternalTraceLane,
  ingestExternalTrace,
  reportExternalBreach,
} from './external-lanes.ts'
export type { ExternalTraceDeclaration } from './external-lanes.ts'
export { addTraceClockAnchor } from './clock-anchors.ts'
export { setTraceConsumer } from './chunk-queue.ts'
export { flushTraceChunks } from './recorder.ts'
export type { TraceChunk } from './trace-chunk.ts'
export {
  configureTrace,
  getTraceMode,
  onTraceBreach,
  setTraceContext,
  TraceBreachError,
} from './breaches.ts'
export type { TraceBreach, TraceMode } from './breaches.ts'
export type { BreachAttribution, BreachKind, TraceData, TraceDeclaration } from './event-types.ts'
