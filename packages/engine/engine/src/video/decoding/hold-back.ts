/*
 * Detects a decoder that has been fed enough and has an empty queue, yet gives nothing. The first
 * call that finds this records the output count and time in `session.idle`; a later call flushes
 * if the count is unchanged after the limit.
 */
import { scheduleVideoDispatch } from '../state/frame-store.ts'
import type { DecoderSession } from '../state/frame-store.ts'
import { rankAtPosition, rankOfSample } from '../state/positions.ts'
import { flushDecoderSession } from './run-decoder.ts'
import { canStillOutput, isFedFor } from './session-reach.ts'

const HOLD_BACK_LIMIT_MS = 1000

const isWithholding = (session: DecoderSession): boolean => {
  const { closed, flush, goal, decoder, submitting, nextSubmitSample, startKeyframe } = session
  return (
    !closed &&
    !flush &&
    nextSubmitSample > startKeyframe &&
    goal !== -Infinity &&
    canStillOutput(session, goal) &&
    isFedFor(session, session.nextOutputFrame) &&
    !submitting &&
    decoder?.decodeQueueSize === 0
  )
}

/**
 * With waiters, a timer brings another dispatch once the limit is over, in case nothing else does.
 */
const startIdleRecord = (session: DecoderSession): void => {
  const { runtime, outputs } = session
  session.idle = { outputs, pass: runtime.passes, at: performance.now() }
  if (runtime.waiters.size === 0) return
  setTimeout(() => {
    if (!session.closed) scheduleVideoDispatch(runtime)
  }, HOLD_BACK_LIMIT_MS)
}

/** A decoder that keeps more frames than it declared is flushed rather than waited for. */
export const watchHoldBack = (session: DecoderSession): void => {
  if (!isWithholding(session)) return
  const { idle, outputs, runtime, asset, startKeyframe, nextSubmitSample } = session
  // No record yet, or a frame has come out since: the wait starts anew.
  if (idle?.outputs !== outputs) {
    startIdleRecord(session)
    return
  }
  // Without waiters no timer was set, so another pass must have begun since the record.
  const mayJudge = runtime.waiters.size > 0 || runtime.passes > idle.pass
  if (!mayJudge || performance.now() - idle.at < HOLD_BACK_LIMIT_MS) return
  session.idle = undefined
  const framesOut =
    rankAtPosition(asset, session.nextOutputFrame) - rankOfSample(asset, startKeyframe)
  // Samples fed less frames out: 12 fed since the keyframe and 7 out leave 5 held back.
  const heldBack = nextSubmitSample - startKeyframe - framesOut
  const { decoderHold } = asset.video
  flushDecoderSession(
    session,
    `${heldBack} frames held back for ${HOLD_BACK_LIMIT_MS} ms, ${decoderHold} declared`,
  )
}
