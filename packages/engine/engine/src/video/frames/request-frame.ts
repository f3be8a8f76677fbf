/*
 * Takes requests for frames and answers at once with the held frame, an error, or an empty answer
 * while the frame is still to come. Each request is entered twice: into store.requested or
 * store.queued, from which the end of the pass rebuilds the wants, and into store.wanted, so that
 * it counts right away. A frame for now is also given a decoder session here; a queued one is only
 * entered and a dispatch scheduled.
 */
import { videoTrace } from '../../decoder-reports/index.ts'
import { assignDecoderSession, chooseDecoderSession } from '../decoding/assign-session.ts'
import { isInFlight } from '../decoding/session-reach.ts'
import { forgetByteTotals } from '../planning/frame-bytes.ts'
import { copyFromHeldFrame, holdsCopies } from '../planning/held-copies.ts'
import { frameCopyKey } from '../state/frame-copies.ts'
import { checkRequest, createWant, positionOfRequest } from '../state/frame-requests.ts'
import { nextUse, scheduleVideoDispatch } from '../state/frame-store.ts'
import type { FrameAnswer, FrameRequest, FrameWant, VideoFrameStore } from '../state/frame-store.ts'
import { NEEDED_NOW, needAtPlace } from '../state/needs.ts'
import { frameKeyOf } from '../state/positions.ts'

/** Enters the request into a map of wants, each copy at the more urgent of its needs. */
export const addRequest = (
  wants: Map<string, FrameWant>,
  request: FrameRequest,
  need: number,
): FrameWant => {
  const position = positionOfRequest(request)
  const key = frameKeyOf(request.asset, position)
  const want = wants.get(key) ?? createWant(request, position)
  wants.set(key, want)
  for (const copy of request.copies) {
    const copyKey = frameCopyKey(copy)
    // Infinity lets the first need stand; after that, 5 followed by 2 gives 2, and 2 followed by 5
    // stays 2.
    const known = want.copies.get(copyKey)?.need ?? Infinity
    want.copies.set(copyKey, { copy, need: Math.min(known, need) })
  }
  want.need = Math.min(want.need, need)
  want.position = position
  want.callers.add(request.caller)
  return want
}

/** The held frame when it has every copy asked for; makes those that it can. */
const findHeld = (
  store: VideoFrameStore,
  { asset, copies }: FrameRequest,
  { key, position }: FrameWant,
  need: number,
): FrameAnswer | undefined => {
  const known = store.held.get(key)
  const copyKeys = copies.map(frameCopyKey)
  if (known && !holdsCopies(known, copyKeys)) {
    copyFromHeldFrame(store, known, asset, position, copies, need)
  }
  // Looked up again, since the copying above may have changed the entry.
  const frame = store.held.get(key)
  if (!holdsCopies(frame, copyKeys)) return undefined
  // Marks the frame as used in this pass, which makes copyNeed count its copies as needed now, so
  // room is not made from them.
  frame.usedPass = store.passes
  frame.usedAt = nextUse()
  return { frame }
}

const readErrorOf = ({ session }: FrameWant): FrameAnswer =>
  session?.readError && !session.closed ? { error: session.readError } : {}

/** Asks for a frame that is to be drawn now. */
export const requestVideoFrame = (store: VideoFrameStore, request: FrameRequest): FrameAnswer => {
  checkRequest(request)
  forgetByteTotals()
  addRequest(store.requested, request, NEEDED_NOW)
  const want = addRequest(store.wanted, request, NEEDED_NOW)
  const held = findHeld(store, request, want, NEEDED_NOW)
  if (held) return held
  const { asset, caller: demand } = request
  const { key, position } = want
  videoTrace.REQUEST({ demand, assetId: asset.assetId, frameNumber: position })
  // Checked only after the held frame, so a frame that is there is given even when a failure is
  // noted for its key.
  const error = store.failed.get(key)
  if (error) return { error }
  // A session already on its way to the frame is kept; choosing anew could move the want to
  // another.
  const choice =
    want.session && isInFlight(want)
      ? { session: want.session, reason: 'in-flight' as const }
      : chooseDecoderSession(store, asset, position)
  assignDecoderSession(store, want, choice)
  scheduleVideoDispatch(store)
  return readErrorOf(want)
}

/** Asks for a frame that will be drawn later; the smaller its place, the sooner. */
export const queueVideoFrame = (
  store: VideoFrameStore,
  request: FrameRequest,
  place: number,
): FrameAnswer => {
  if (!store.isInPass) throw new Error('Queued frames are requested within a video demand pass')
  // Written as a negation so that NaN is refused too; a test for less than 0 would let it through.
  if (!(place >= 0)) {
    throw new RangeError(`Video ${request.caller} place ${place} is not a number from 0`)
  }
  checkRequest(request)
  forgetByteTotals()
  const need = needAtPlace(place)
  addRequest(store.queued, request, need)
  const want = addRequest(store.wanted, request, need)
  const held = findHeld(store, request, want, need)
  if (held) return held
  const error = store.failed.get(want.key)
  if (error) return { error }
  scheduleVideoDispatch(store)
  return readErrorOf(want)
}
