/*
 * Asks for the bytes of frames that playback will reach soon, so that they are in memory before a
 * session needs them. Each lookahead has a cursor that remembers how far its frames have been
 * walked, and the cursor whose next frame is nearest in time goes first. What was asked for is
 * recorded under `readAhead` and let go once its frame has passed or a session was fed the sample.
 * The walk pauses when the byte limit is reached or a read has to queue, and a later pass resumes
 * at the same frame.
 */
import { demandRange, isRangeInMemory, keepRanges, rangeKey } from '../../bytes/index.ts'
import type { ByteRange } from '../../bytes/index.ts'
import { sampleReadRange } from '../../containers/index.ts'
import type { VideoAsset } from '../../containers/index.ts'
import { positionOfRequest } from '../state/frame-requests.ts'
import { continueVideoDispatch, emptyReadAhead, MOST_LOOKED_AT } from '../state/frame-store.ts'
import type {
  FrameRequest,
  ReadAheadCursor,
  VideoFrameStore,
  VideoLookahead,
} from '../state/frame-store.ts'
import { READ_SECONDS, secondsAhead } from '../state/needs.ts'
import {
  frameKeyOf,
  keyframeAtPosition,
  sampleRecord,
  samplesToOutput,
} from '../state/positions.ts'

/** Reads the samples of coming frames that no session serves yet, the nearest frames first. */

/** By media key, the samples that sessions were fed: from the first, up to but without the last. */
export type FedRanges = Map<string, [number, number][]>

const isFedAlready = (fed: FedRanges, { key }: VideoAsset, sample: number): boolean =>
  (fed.get(key) ?? []).some(([from, to]) => sample >= from && sample < to)

export const rangeOf = (asset: VideoAsset, sample: number): ByteRange =>
  sampleReadRange(asset, sampleRecord(asset, sample))

/**
 * The equal size alone is not enough, as one lookahead may have replaced another; the lookup finds
 * that case as well as a lookahead whose ticks went back.
 */
const hasMovedBack = (store: VideoFrameStore): boolean => {
  const { cursors } = store.readAhead
  if (cursors.size !== store.lookaheads.size) return true
  return [...store.lookaheads.keys()].some((lookahead) => {
    const cursor = cursors.get(lookahead)
    return !cursor || lookahead.ticks < cursor.seenTicks
  })
}

/**
 * Records of earlier reads go too, so the `keepRanges` call that follows in `walkAhead` gets an
 * empty set.
 */
const startAgain = (store: VideoFrameStore): void => {
  store.readAhead = emptyReadAhead()
  for (const lookahead of store.lookaheads.keys()) {
    const { ticks } = lookahead
    store.readAhead.cursors.set(lookahead, { seenTicks: ticks, after: ticks, done: false })
  }
}

/**
 * The set of ranges, the walked samples and the byte count have to shrink together with `held`. A
 * sample left in `walked` would never be asked for again, and bytes left in the sum would use up
 * the limit for good.
 */
const dropHeld = ({ readAhead }: VideoFrameStore, fed: FedRanges): void => {
  readAhead.held = readAhead.held.filter(({ lookahead, ticks, asset, sample, range, length }) => {
    if (ticks > lookahead.ticks && !isFedAlready(fed, asset, sample)) return true
    readAhead.ranges.delete(range)
    readAhead.walked.get(asset.key)?.delete(sample)
    readAhead.bytes -= length
    return false
  })
}

/**
 * Asking for the range again tells whether it is still queued. If its frame has been dropped in
 * the meantime, there is nothing left to wait for.
 */
const isStillWaiting = ({ readAhead, reads, now }: VideoFrameStore): boolean => {
  const { waiting, ranges } = readAhead
  if (!waiting || !ranges.has(waiting.key)) return false
  const { asset, range, due } = waiting
  return demandRange(reads, asset.source, range, now, due).queued
}

const moveCursors = ({ readAhead }: VideoFrameStore): void => {
  for (const [lookahead, cursor] of readAhead.cursors) {
    cursor.seenTicks = lookahead.ticks
    // A cursor never falls behind its lookahead: `after` at 900 stays there while ticks are 400,
    // and becomes 1000 when they reach 1000.
    cursor.after = Math.max(cursor.after, lookahead.ticks)
    if (cursor.frame && cursor.frame.ticks <= lookahead.ticks) cursor.frame = undefined
  }
}

const nearestCursor = ({
  readAhead,
}: VideoFrameStore): [VideoLookahead, ReadAheadCursor] | undefined => {
  let nearest: [VideoLookahead, ReadAheadCursor] | undefined
  let least = Infinity
  for (const [lookahead, cursor] of readAhead.cursors) {
    if (!cursor.frame && !cursor.done) {
      // The frame found stays on the cursor until it is walked or passed. When there is none,
      // `done` keeps later passes from asking again until `startAgain` makes new cursors.
      cursor.frame = lookahead.next(cursor.after)
      cursor.done = !cursor.frame
    }
    if (!cursor.frame) continue
    const seconds = secondsAhead(lookahead, cursor.frame.ticks)
    // On a tie the cursor met first stays the nearest. A frame beyond READ_SECONDS stays on its
    // cursor for a later pass.
    if (seconds >= least || seconds > READ_SECONDS) continue
    least = seconds
    nearest = [lookahead, cursor]
  }
  return nearest
}

/** Has the samples of one coming frame read; false when the walk has to stop there. */
const readForFrame = (
  store: VideoFrameStore,
  lookahead: VideoLookahead,
  ticks: number,
  { asset, ...request }: FrameRequest,
  fed: FedRanges,
): boolean => {
  const { readAhead, reads, now, lookaheads } = store
  const position = positionOfRequest({ asset, ...request })
  const keyframe = keyframeAtPosition(asset, position)
  const end = samplesToOutput(asset, keyframe, position)
  const walked = readAhead.walked.get(asset.key) ?? new Set()
  readAhead.walked.set(asset.key, walked)
  const isInMemory = (sample: number): boolean =>
    isRangeInMemory(asset.source, rangeOf(asset, sample))
  const isKnown = (sample: number): boolean =>
    walked.has(sample) || isFedAlready(fed, asset, sample) || isInMemory(sample)
  let start = end
  // Goes back from the frame to the nearest sample that is taken care of. With keyframe 10, end 20
  // and sample 14 known, reading covers 15 to 19; if 19 is known, nothing is read.
  while (start > keyframe && !isKnown(start - 1)) start -= 1
  // A function rather than a number, because the reach and the lookahead's ticks move on while the
  // read is queued. A frame that lies 2 seconds past both gives 2000 ms.
  const due = (): number => {
    const reach = lookaheads.get(lookahead)?.reach ?? ticks
    return reach >= ticks
      ? Infinity
      : secondsAhead({ ticks: Math.max(reach, lookahead.ticks) }, ticks) * 1000
  }
  for (let sample = start; sample < end; sample += 1) {
    if (walked.has(sample) || isInMemory(sample)) continue
    const range = rangeOf(asset, sample)
    const { length } = range
    // Tested before anything is recorded: with a limit of 100 bytes, 90 held and 20 more to read,
    // the walk stops and the sample is tried again in a later pass.
    if (readAhead.bytes + length > reads.maxBytes) return false
    const { queued } = demandRange(reads, asset.source, range, now, due)
    const key = rangeKey(asset.source, range)
    walked.add(sample)
    readAhead.ranges.add(key)
    readAhead.held.push({ lookahead, ticks, asset, sample, range: key, length })
    readAhead.bytes += length
    // The sample already counts as walked, so once this range leaves the queue the walk goes on
    // with the sample after it.
    if (queued) {
      readAhead.waiting = { asset, range, key, due }
      return false
    }
  }
  return true
}

const walkFurther = (store: VideoFrameStore, fed: FedRanges): void => {
  for (let looked = 0; looked < MOST_LOOKED_AT; looked += 1) {
    const nearest = nearestCursor(store)
    if (!nearest) return
    const [lookahead, cursor] = nearest
    const { ticks, requests } = cursor.frame!
    for (const request of requests) {
      // A frame whose decoded copies are held needs no bytes.
      const isHeld = store.held.has(frameKeyOf(request.asset, request.frameNumber))
      if (!isHeld && !readForFrame(store, lookahead, ticks, request, fed)) return
    }
    // Reached once the frame's requests are all dealt with; after an early return the cursor keeps
    // its frame and the walk resumes there.
    cursor.after = ticks
    cursor.frame = undefined
  }
  // The pass used up its number of frames without having to stop, so the rest is left to a further
  // pass.
  continueVideoDispatch(store)
}

export const walkAhead = (store: VideoFrameStore, fed: FedRanges): void => {
  if (hasMovedBack(store)) startAgain(store)
  dropHeld(store, fed)
  // Comes after `dropHeld`, so ranges that are no longer needed are not kept.
  keepRanges(store.reads, store.readAhead.ranges)
  if (isStillWaiting(store)) return
  store.readAhead.waiting = undefined
  moveCursors(store)
  walkFurther(store, fed)
}
