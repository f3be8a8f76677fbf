/*
 * Opens the platform decoder for a session and routes its events back: frames go to `takeOutput`,
 * errors are sorted by kind, and free queue space schedules another dispatch pass. Flushing is
 * recorded on the session, where `runSession` finds it in a later pass. Errors and finished
 * flushes that arrive after the session has closed are ignored.
 */
import { VideoDecoderCreationError } from '../../decoder-reports/index.ts'
import { scheduleVideoDispatch } from '../state/frame-store.ts'
import type { DecoderSession } from '../state/frame-store.ts'
import { failDecoder, reclaimDecoder } from './decoder-failures.ts'
import type { VideoDecoderHandle } from './decoder-handle.ts'
import { isOutputWanted, takeOutput } from './take-output.ts'

const takeError = (session: DecoderSession, error: Error): void => {
  if (session.closed) return
  if (error.name === 'QuotaExceededError') {
    reclaimDecoder(session, error)
    return
  }
  // An OperationError before the first output counts as a failed creation; after one output the
  // same error is passed on as it is.
  const isCreation = error.name === 'OperationError' && session.outputs === 0
  const message = `Video decoder creation failed: ${error.message}`
  const failure = isCreation ? new VideoDecoderCreationError(message, { cause: error }) : error
  failDecoder(session, failure)
}

/** Opens the platform decoder of a session and lets its frames flow into the store. */
export const createVideoDecoderSession = (session: DecoderSession): VideoDecoderHandle => {
  const { runtime, asset, software } = session
  return runtime.configureDecoder(
    asset,
    runtime.decoding,
    runtime.copyFrame,
    {
      output: (output) => takeOutput(session, output),
      isWanted: (timestamp) => isOutputWanted(session, timestamp),
      error: (error) => takeError(session, error),
      dequeue: () => {
        session.activeAt = performance.now()
        if (!session.closed) scheduleVideoDispatch(runtime)
      },
    },
    software,
  )
}

/** Makes the decoder give what it holds; the session takes no more samples. */
export const flushDecoderSession = (session: DecoderSession, reason: string): void => {
  // The record is set before the flush starts, so `feed` stops at once. `settled` turns true when
  // the decoder is done, and the pass scheduled then lets `runSession` call `finishFlush`.
  const flush = { reason, settled: false }
  session.flush = flush
  session.decoder?.flush().then(
    () => {
      if (session.closed) return
      flush.settled = true
      scheduleVideoDispatch(session.runtime)
    },
    (error: unknown) => failDecoder(session, error),
  )
}
