/*
 * Declares the events that the byte reads and the block cache trace under 'storage'.
 */
import { declareTraceEvents, traceEvent } from '../trace/index.ts'

export const storageTrace = declareTraceEvents('storage', {
  BLOCK_CACHE_ERROR: traceEvent(),
  READ_START: traceEvent(),
  READ_END: traceEvent(),
  READ_FAIL: traceEvent(),
  DISK_LOOKUP: traceEvent(),
  RANGE_RETRY: traceEvent(),
})
