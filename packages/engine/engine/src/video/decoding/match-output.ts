import { frameOfDecoderTimestamp, sampleNumberAt } from '../../containers/index.ts'
import { videoTrace } from '../../decoder-reports/index.ts'
import type { DecoderSession } from '../state/frame-store.ts'
import { repetitionOf } from '../state/positions.ts'
import { describeVideoStall } from './describe-session.ts'
import { canStillOutput, isSampleFed, wasSkipped } from './session-reach.ts'

/** Decoders give back only a sample's time, which repeats with every repetition of the asset. */

export type MatchedOutput = { position: number; isShown: boolean }

/** In which repetition a decoded frame outside the shown part was last fed. */
const hiddenRepetition = ({ asset, nextSubmitSample }: DecoderSession, frame: number): number => {
  const { frames, samples } = asset.video
  const sample = sampleNumberAt(frames, frames.first + frame)
  return Math.max(0, Math.floor((nextSubmitSample - 1 - sample) / samples.length))
}

const shownPosition = (session: DecoderSession, timestamp: number, frame: number): number => {
  const { asset, nextOutputFrame, skippedOutput } = session
  const { length } = asset.video.frames
  const earliest = Math.min(nextOutputFrame, ...skippedOutput.map(({ from }) => from))
  let position = repetitionOf(asset, earliest) * length + frame
  let givenBefore: number | undefined
  const isPast = (): boolean =>
    isSampleFed(session, position) &&
    !canStillOutput(session, position) &&
    !wasSkipped(session, position)
  while (isPast()) {
    givenBefore = position
    position += length
  }
  if (isSampleFed(session, position)) return position
  if (givenBefore !== undefined) return givenBefore
  throw new Error(
    `Decoder output timestamp ${timestamp}us is frame ${frame} of ${asset.assetId}, whose sample it was not given (${describeVideoStall(session)})`,
  )
}

/** A decoder gives frames in order: once one beyond a skipped part is out, the part is over. */
const forgetSkipped = (session: DecoderSession, position: number): void => {
  session.skippedOutput = session.skippedOutput.filter(({ to }) => position < to)
}

const countInOrder = (session: DecoderSession, position: number): void => {
  const { asset, id, outputAhead } = session
  session.inFlight -= 1
  if (position > session.nextOutputFrame) {
    outputAhead.add(position)
    if (session.outOfOrder) return
    session.outOfOrder = true
    videoTrace.DECODE_OUT_OF_ORDER({
      decoder: id,
      assetId: asset.assetId,
      frameNumber: position,
      expectedFrame: session.nextOutputFrame,
    })
    return
  }
  session.nextOutputFrame = position + 1
  while (outputAhead.delete(session.nextOutputFrame)) session.nextOutputFrame += 1
}

/** The position that the next decoded frame shows. */
export const locateOutput = (
  session: DecoderSession,
  timestamp: number,
): MatchedOutput & { frame: number } => {
  const { asset } = session
  const { first, length } = asset.video.frames
  const frame = frameOfDecoderTimestamp(asset, timestamp) - first
  const isShown = frame >= 0 && frame < length
  const position = isShown
    ? shownPosition(session, timestamp, frame)
    : hiddenRepetition(session, frame) * length + frame
  return { position, isShown, frame }
}

/** Finds the position that a decoded frame shows, and notes that it is out. */
export const matchOutput = (session: DecoderSession, timestamp: number): MatchedOutput => {
  const { asset, runtime } = session
  const { position, isShown, frame } = locateOutput(session, timestamp)
  session.outputLoop = Math.floor((position - frame) / asset.video.frames.length)
  if (position > session.outputHighWater) {
    session.outputHighWater = position
    runtime.stats.decodedFrames += 1
  }
  if (isShown && canStillOutput(session, position)) {
    countInOrder(session, position)
    forgetSkipped(session, position)
  }
  return { position, isShown }
}

/** The wanted frames that decoders leave out, and that are over now that a later one has come. */
export const passOver = (session: DecoderSession, position: number): number[] => {
  const { runtime } = session
  const passed: number[] = []
  for (const key of runtime.leftOut) {
    const want = runtime.wanted.get(key)
    if (want?.session !== session || want.position >= position) continue
    if (!canStillOutput(session, want.position)) continue
    countInOrder(session, want.position)
    passed.push(want.position)
  }
  return passed
}
