import { declareTraceEvents, traceEvent } from '../trace/index.ts'

/** Work done ahead of a playhead on layers other than video. */
export const aheadTrace = declareTraceEvents('ahead', {
  PULL: traceEvent(),
  PULL_STOP: traceEvent(),
})
