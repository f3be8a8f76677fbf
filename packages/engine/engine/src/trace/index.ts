export { declareTraceEvents, traceBreach, traceEvent } from './events.ts'
export {
  declareExternalTraceLane,
  ingestExternalTrace,
  reportExternalBreach,
} from './external-lanes.ts'
export { addTraceClockAnchor } from './clock-anchors.ts'
export { setTraceConsumer } from './chunk-queue.ts'
export { flushTraceChunks } from './recorder.ts'
export type { TraceChunk } from './trace-chunk.ts'
export { configureTrace, getTraceMode, onTraceBreach, setTraceContext } from './breaches.ts'
export type { TraceBreach } from './breaches.ts'
