/*
 * Moves one decoder session forward by one step per pass: it opens the decoder when there is work,
 * feeds samples towards the most urgent want, and ends the session once a flush has settled.
 * `feed` goes on until the decoder's queue fills, bytes are missing or no want is left to feed.
 * Reaching the end of the media starts a flush, and from then on `runSession` just waits for it
 * and checks what came out.
 */
import { VideoDecoderStallError, videoTrace } from '../../decoder-reports/index.ts'
import { bytesAtNeed, frameBudget } from '../planning/frame-bytes.ts'
import { needsDecoding } from '../planning/held-copies.ts'
import { scheduleVideoDispatch } from '../state/frame-store.ts'
import type { DecoderSession } from '../state/frame-store.ts'
import { NEEDED_NOW } from '../state/needs.ts'
import { frameKeyOf, repetitionOf } from '../state/positions.ts'
import { closeDecoderSession } from './close-session.ts'
import { wouldPassUnplanned } from './coming-frames.ts'
import type { ComingFrame } from './coming-frames.ts'
import { failDecoder } from './decoder-failures.ts'
import { acquireDecoderSlot } from './decoder-pool.ts'
import { describeVideoStall } from './describe-session.ts'
import { watchHoldBack } from './hold-back.ts'
import { createVideoDecoderSession, flushDecoderSession } from './run-decoder.ts'
import { canStillOutput, isFedFor, isSampleFed, wasSkipped } from './session-reach.ts'
import type { OpenWant } from './session-reach.ts'
import { submitNextSample } from './submit-sample.ts'

/** Gives the session its platform decoder, if it may have one now. */
const openDecoder = (session: DecoderSession): boolean => {
  // Without a slot nothing has changed yet, so a later pass can try again.
  if (!acquireDecoderSlot(session)) return false
  const { id: decoder, asset, goal: frameNumber, runtime } = session
  const facts = { decoder, assetId: asset.assetId, frameNumber }
  if (session.software) videoTrace.DECODER_SOFTWARE(facts)
  videoTrace.DECODER({ ...facts, event: 'create', reason: 'assigned' })
  runtime.stats.creations += 1
  try {
    session.decoder = createVideoDecoderSession(session)
    return true
  } catch (error) {
    failDecoder(session, error)
    return false
  }
}

/** A flush gives out everything; a frame that is still missing will never come. */
const finishFlush = (session: DecoderSession): void => {
  const { runtime, asset, flush } = session
  // A want counts as missing when its sample was fed and the frame either could still come out or
  // was skipped. Wants whose sample was never fed are no fault of the decoder and do not fail the
  // session.
  const missing = [...runtime.wanted.values()]
    .filter((want) => want.session === session && needsDecoding(runtime, want))
    .map(({ position }) => position)
    .filter((position) => isSampleFed(session, position))
    .filter((position) => canStillOutput(session, position) || wasSkipped(session, position))
    .sort((a, b) => a - b)
  if (missing.length === 0) {
    closeDecoderSession(session, 'flushed')
    scheduleVideoDispatch(runtime)
    return
  }
  // Positions below the highest output so far are also noted in `leftOut`; the session fails
  // whether or not there are such positions.
  for (const position of missing) {
    if (position < session.outputHighWater) runtime.leftOut.add(frameKeyOf(asset, position))
  }
  const { length } = asset.video.frames
  const frames = `${missing[0]}–${missing.at(-1)} (${missing.length} of ${length})`
  failDecoder(
    session,
    new VideoDecoderStallError(
      `Video decoder output no frame ${frames} of ${asset.assetId} after a flush (${flush!.reason}; ${describeVideoStall(session)})`,
    ),
  )
}

/**
 * The smallest need wins, and equal needs go to the earlier position. With need 2 at position 7,
 * need 1 at 9 and need 1 at 8, the result is 8. Wants that are already fed for are passed over.
 */
const nextWantToFeed = (
  session: DecoderSession,
  wants: readonly OpenWant[],
): OpenWant | undefined => {
  let next: OpenWant | undefined
  for (const want of wants) {
    if (isFedFor(session, want.position)) continue
    const isEarlier = next && want.need === next.need && want.position < next.position
    if (!next || want.need < next.need || isEarlier) next = want
  }
  return next
}

/**
 * `nextSubmitSample` runs on across repetitions. With 100 samples and 100 of them fed, the end is
 * reached if the goal lies in repetition 0; a goal in repetition 1 lets feeding go on with sample
 * 100.
 */
const hasEndedRepetition = ({ asset, nextSubmitSample, goal }: DecoderSession): boolean => {
  const { length } = asset.video.samples
  return nextSubmitSample % length === 0 && repetitionOf(asset, goal) < nextSubmitSample / length
}

/** Feeds samples as far as the session's wants require, while the decoder takes them at once. */
const feed = (
  session: DecoderSession,
  wants: readonly OpenWant[],
  coming: readonly ComingFrame[],
): void => {
  for (;;) {
    const { goal, decoder, closed, flush } = session
    if (closed || flush || goal === -Infinity || isFedFor(session, goal)) return
    // One sample at a time: a queue that is not empty ends the loop, and the decoder's dequeue
    // event schedules the pass that resumes it.
    if (!decoder || decoder.decodeQueueSize > 0) return
    const want = nextWantToFeed(session, wants)
    if (!want) return
    const isLater = want.need > NEEDED_NOW
    // Frames needed now skip this check and the next one; later frames wait while the bytes at
    // their need exceed the budget.
    if (isLater && bytesAtNeed(want.need) > frameBudget()) return
    if (isLater && wouldPassUnplanned(session, want, coming)) return
    // `take-output.ts` compares against this mark: an unwanted frame up to it is dropped, one
    // beyond it may be kept as a spare.
    session.fedFor = Math.max(session.fedFor, want.position)
    const before = session.nextSubmitSample
    submitNextSample(session)
    // An unchanged sample number means that the bytes are not there yet or the submission was
    // dropped; without this test the loop would spin.
    if (session.closed || session.nextSubmitSample === before) return
    // `sample` is an exclusive end, as `comesOutAnyway` expects.
    if (!isLater) session.givenNow = { sample: session.nextSubmitSample, frame: want.position }
    if (hasEndedRepetition(session)) flushDecoderSession(session, 'end of stream')
  }
}

export type SessionWork = {
  wants: readonly OpenWant[]
  coming: readonly ComingFrame[]
  /** More urgent work of the store goes first. */
  paused: boolean
}

export const runSession = (
  session: DecoderSession,
  { wants, coming, paused }: SessionWork,
): void => {
  const isIdle = session.goal === -Infinity
  // An idle or paused session opens no decoder, but one that is already open still gets its flush
  // finished and its hold-back watched.
  if (!session.decoder && (isIdle || paused || !openDecoder(session))) return
  if (session.flush) {
    if (session.flush.settled) finishFlush(session)
    return
  }
  if (!paused) feed(session, wants, coming)
  watchHoldBack(session)
}
