import { forgetFailedReads } from '../../bytes/index.ts'
import { forgetByteTotals } from '../planning/frame-bytes.ts'
import { scheduleVideoDispatch } from '../state/frame-store.ts'
import type { VideoFrameStore } from '../state/frame-store.ts'

/** Tries again what could be neither read nor decoded, for as long as it is wanted. */
export const forgetVideoFailures = (store: VideoFrameStore): void => {
  forgetFailedReads(store.reads)
  for (const session of store.sessions) {
    if (session.readError?.retryable === false) session.readError = undefined
  }
  store.failed.clear()
  store.retried.clear()
  forgetByteTotals()
  scheduleVideoDispatch(store)
}
