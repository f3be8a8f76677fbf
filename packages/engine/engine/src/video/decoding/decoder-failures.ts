/*
 * Decides what happens to the frames of a session whose decoder is lost. Both ways in close the
 * session first and then collect the wants it leaves unserved. After a reclaim these are simply
 * dispatched again; after a failure they are split into frames to retry and frames to give up. The
 * marks in `runtime.retried` and `runtime.softwareOnly` carry that decision over to later
 * sessions.
 */
import { videoTrace } from '../../decoder-reports/index.ts'
import { forgetByteTotals } from '../planning/frame-bytes.ts'
import { answerWaiters, needsDecoding } from '../planning/held-copies.ts'
import { scheduleVideoDispatch } from '../state/frame-store.ts'
import type { DecoderSession, FrameWant } from '../state/frame-store.ts'
import { lastSessionSequence } from './assign-session.ts'
import { closeDecoderSession } from './close-session.ts'

/**
 * Works on a closed session too, because closing leaves `want.session` in place.
 */
const unservedWants = (session: DecoderSession): FrameWant[] =>
  [...session.runtime.wanted.values()].filter(
    (want) => want.session === session && needsDecoding(session.runtime, want),
  )

const factsOf = (session: DecoderSession, { message }: Error) => ({
  decoder: session.id,
  demand: [...session.callers][0] ?? '',
  assetId: session.asset.assetId,
  frameNumber: session.goal,
  message,
})

/** The browser took the decoder back, which is no fault of the frames. */
export const reclaimDecoder = (session: DecoderSession, error: Error): void => {
  // `activeAt` dates from the last activity, so `idleMs` tells how long the decoder had been quiet
  // when it was taken.
  const { outputs, activeAt, runtime } = session
  closeDecoderSession(session, 'reclaimed')
  const waiting = unservedWants(session).length
  const idleMs = performance.now() - activeAt
  videoTrace.DECODER_RECLAIMED({ ...factsOf(session, error), outputs, idleMs, waiting })
  if (waiting > 0) scheduleVideoDispatch(runtime)
}

/** Has the frame decoded once more, in software when the decoder gave nothing at all. */
const retryFrame = ({ runtime, outputs, software }: DecoderSession, frameKey: string): void => {
  if (outputs === 0 && !software) runtime.softwareOnly.add(frameKey)
  runtime.retried.set(frameKey, lastSessionSequence())
}

/**
 * Stores the failure under the frame's key and answers its waiters with the error. The retry mark
 * goes, as the frame is now marked failed instead.
 */
const giveUpFrame = ({ runtime }: DecoderSession, frameKey: string, cause: Error): void => {
  forgetByteTotals()
  runtime.retried.delete(frameKey)
  const { message } = cause
  runtime.failed.set(frameKey, { code: 'decode', message, cause, retryable: false })
  answerWaiters(runtime, frameKey, { error: cause })
}

/** Each frame of a failed session is tried once more, and fails for good the second time. */
export const failDecoder = (session: DecoderSession, reason: unknown): void => {
  // An error may arrive after the session was closed for another reason; its frames are then no
  // longer this session's concern.
  if (session.closed) return
  const error = reason instanceof Error ? reason : new Error(String(reason))
  const { runtime, outputs, sequence, createdAt } = session
  closeDecoderSession(session, 'failed')
  const wants = unservedWants(session)
  // The mark holds the last session number given out when the retry was granted. With a mark of 7,
  // failing session 8 was opened afterwards and was the second try, while session 6 was already
  // open and does not count. An unmarked frame compares with Infinity and is never hopeless.
  const hopeless = wants.filter(({ key }) => sequence > (runtime.retried.get(key) ?? Infinity))
  const retried = wants.length - hopeless.length
  for (const want of wants) if (!hopeless.includes(want)) retryFrame(session, want.key)
  const facts = factsOf(session, error)
  const sessionAgeMs = performance.now() - createdAt
  // Also reported when the session had no unserved frames. If some are retried and others
  // hopeless, both events are traced.
  if (retried > 0 || hopeless.length === 0) {
    videoTrace.DECODER_FAILED({ ...facts, outputs, sessionAgeMs, retried })
  }
  if (hopeless.length > 0) {
    videoTrace.DECODE_ERROR({ ...facts, outputsBeforeError: outputs, sessionAgeMs })
  }
  for (const { key } of hopeless) giveUpFrame(session, key, error)
  // Frames given up need no further pass, so one is scheduled only for retries.
  if (retried > 0) scheduleVideoDispatch(runtime)
}
