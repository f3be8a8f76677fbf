/*
 * Feeds a session's decoder one sample per call, reading the sample's bytes first if they are not
 * in memory. A missing read leaves `nextSubmitSample` where it is, so a later pass asks for the
 * same sample again. Once the bytes are there, `submit` checks entry points, hands the sample over
 * and moves the session's counters, after which another dispatch is scheduled. Anything thrown on
 * the way fails the session.
 */
import { demandRange } from '../../bytes/index.ts'
import type { RangeReadError } from '../../bytes/index.ts'
import { sampleReadRange } from '../../containers/index.ts'
import type { VideoAsset, VideoSample } from '../../containers/index.ts'
import { videoTrace } from '../../decoder-reports/index.ts'
import { bytesOfSource, parseAvcDescription, splitNalUnits } from '../../h264/index.ts'
import { answerWaiters } from '../planning/held-copies.ts'
import { scheduleVideoDispatch } from '../state/frame-store.ts'
import type { DecoderSession } from '../state/frame-store.ts'
import { repetitionOfSample, sampleRecord } from '../state/positions.ts'
import { failDecoder } from './decoder-failures.ts'

const IDR_PICTURE = 5

/**
 * The configuration kept for avc3 goes before the decoder's own description; with neither,
 * `checkEntryPoint` has nothing to check by.
 */
const avcRecordOf = ({ video }: VideoAsset): Uint8Array | undefined => {
  if (video.avc3Configuration) return video.avc3Configuration
  const { description } = video.decoderConfig
  return description && bytesOfSource(description)
}

/** Where a decoder starts, H.264 needs a picture after which no frame refers to earlier ones. */
const checkEntryPoint = (asset: VideoAsset, sample: number, bytes: Uint8Array): void => {
  const record = avcRecordOf(asset)
  if (!record || !asset.video.codec.startsWith('avc')) return
  const units = splitNalUnits(bytes, parseAvcDescription(record).lengthSize)
  // The low five bits of a unit's first byte are its type: 0x65 & 31 is 5, an IDR picture, while
  // 0x41 & 31 is 1. One such unit is enough.
  if (units.some((unit) => (unit[0]! & 31) === IDR_PICTURE)) return
  throw new Error(
    `Video sample ${sample} is marked as a keyframe but is not an IDR frame; open-GOP H.264 is not supported`,
  )
}

/** Whoever waits for a frame hears only of failures that will not pass: the others are tried again. */
const takeReadError = (session: DecoderSession, cause: RangeReadError): void => {
  // Passes repeat while a read keeps failing; the same error object is taken in once.
  if (session.readError?.cause === cause) return
  const { message, retryable } = cause
  session.readError = { code: 'source-read', message, cause, retryable }
  if (retryable) return
  for (const want of session.runtime.wanted.values()) {
    if (want.session === session) answerWaiters(session.runtime, want.key, { error: cause })
  }
}

const submit = (session: DecoderSession, sample: VideoSample, bytes: Uint8Array): void => {
  const { asset, id, decoder, nextSubmitSample: number } = session
  const { first, length } = asset.video.frames
  // Rank counts in display order from the start of the media, position from the first shown frame.
  // With first 2, length 50 and rank 5 in repetition 1, the position is 50 + 5 - 2 = 53.
  const position = repetitionOfSample(asset, number) * length + sample.rank - first
  const durationMs = performance.now() - session.readStartedAt!
  const frames = { decoder: id, firstFrame: position, lastFrame: position }
  videoTrace.RANGE_READ({ ...frames, bytes: sample.size, durationMs })
  session.readStartedAt = undefined
  // The session may have closed while the bytes were being read; the read is still traced, but
  // nothing is submitted.
  if (session.closed || !decoder || decoder.state === 'closed') return
  if (number === session.startKeyframe || sample.sampleNumber === 0) {
    checkEntryPoint(asset, number, bytes)
  }
  decoder.submit(sample, bytes)
  const now = performance.now()
  // Starts the busy clock that `countBusyTime` reads; a clock that is already running keeps its
  // start.
  session.fed.since ??= now
  session.activeAt = now
  // Moves on after the decoder took the sample, so a throw from `submit` leaves the number
  // unchanged.
  session.nextSubmitSample = number + 1
  // Samples outside the shown range have to be decoded but are not counted: with first 2, rank 1
  // would give position -1.
  if (sample.rank >= first && sample.rank < first + length) session.inFlight += 1
  videoTrace.DECODE_SUBMIT({ ...frames, decodeQueueSize: decoder.decodeQueueSize })
}

/** Feeds the next sample if its bytes are there, else has them read. */
export const submitNextSample = (session: DecoderSession): void => {
  const { asset, runtime, nextSubmitSample } = session
  try {
    const sample = sampleRecord(asset, nextSubmitSample)
    // Kept over repeated calls for the same sample, so the traced duration covers the whole wait.
    session.readStartedAt ??= performance.now()
    const range = sampleReadRange(asset, sample)
    const read = demandRange(runtime.reads, asset.source, range, runtime.now)
    session.submitting = read.loading
    if (!read.bytes) {
      if (read.error) takeReadError(session, read.error)
      return
    }
    session.readError = undefined
    submit(session, sample, read.bytes)
  } catch (error) {
    failDecoder(session, error)
  }
  // Without progress no pass is scheduled here; the store's range reads schedule one when they
  // change.
  if (!session.closed && session.nextSubmitSample !== nextSubmitSample) {
    scheduleVideoDispatch(runtime)
  }
}
