/*
 * Puts the progress of a session into one line of text for error messages: samples in, frames out,
 * what is queued, how long it has been quiet, and the state of decoder and flush. It reads the
 * session and changes nothing.
 */
import type { DecoderSession } from '../state/frame-store.ts'
import { MOST_DECODERS } from './decoder-pool.ts'

const decoderStateOf = ({ decoder, poolWaitReported }: DecoderSession): string => {
  if (decoder) return decoder.state
  return poolWaitReported
    ? `not made: waiting for one of the ${MOST_DECODERS} decoders`
    : 'not made'
}

const flushTextOf = ({ flush }: DecoderSession): string =>
  flush ? ` flushed (${flush.reason}, ${flush.settled ? 'settled' : 'pending'})` : ''

/** How far a session is, for messages about frames that do not come. */
export const describeVideoStall = (session: DecoderSession): string => {
  const { asset, startKeyframe, nextSubmitSample, nextOutputFrame, goal, decoder } = session
  const { samples, decoderConfig, decoderHold } = asset.video
  // Sample numbers run on through repetitions of the asset, so the start is first brought back
  // into one. With 100 samples and a start at 250, the remainder is 50, which leaves 50.
  const remaining = samples.length - (startKeyframe % samples.length)
  // Rounded, since `performance.now()` gives fractions of a millisecond.
  const quietMs = Math.round(performance.now() - session.activeAt)
  const { codec, codedWidth, codedHeight, hardwareAcceleration = 'no-preference' } = decoderConfig
  const facts = [
    `${nextSubmitSample - startKeyframe} of ${remaining} samples submitted from keyframe ${startKeyframe}`,
    `output through frame ${nextOutputFrame - 1}`,
    `goal ${goal}`,
    `${decoder?.decodeQueueSize ?? 0} queued`,
    `${session.inFlight} in flight`,
    `nothing in or out for ${quietMs} ms`,
    `${decoderHold} held back allowed`,
    `decoder ${decoderStateOf(session)}`,
  ].join(', ')
  const software = session.software ? ' (software)' : ''
  const picture = `${codec} ${codedWidth}x${codedHeight} ${hardwareAcceleration}`
  return `${facts}${software}${flushTextOf(session)}, ${picture}`
}
