/*
 * Takes each frame a decoder gives out, finds its position and decides which copies of it the
 * store should hold. Wanted copies are admitted by need against the frame budget, and unwanted
 * frames beyond `fedFor` may stay as spares. All copies of one output are made in a single call
 * and then shared out among its positions. `isOutputWanted` gives the same kind of answer
 * beforehand and without side effects, so that pixels are read just for frames that may be kept.
 */
import { videoTrace } from '../../decoder-reports/index.ts'
import { frameBudget, markBudgetLost, reportFrameBudgetMinimum } from '../planning/frame-bytes.ts'
import { makeFrameRoom } from '../planning/frame-room.ts'
import { storeFrameCopies } from '../planning/held-copies.ts'
import { copyBytes } from '../state/frame-copies.ts'
import type { FrameCopy } from '../state/frame-copies.ts'
import { scheduleVideoDispatch } from '../state/frame-store.ts'
import type { DecoderSession, FrameWant, WantedCopy } from '../state/frame-store.ts'
import { NEEDED_NOW, NOT_NEEDED } from '../state/needs.ts'
import { frameKeyOf } from '../state/positions.ts'
import { failDecoder } from './decoder-failures.ts'
import type { DecodedOutput } from './decoder-handle.ts'
import { locateOutput, matchOutput, passOver } from './match-output.ts'
import { comesOutAnyway } from './session-reach.ts'

/**
 * Adds up the time the decoder had work. With `since` at 100 and an output at 130, 30 ms are
 * added; if samples are still queued the clock goes on from 130, otherwise it stops until the next
 * submission.
 */
const countBusyTime = ({ fed, decoder }: DecoderSession, now: number): void => {
  if (fed.since === undefined) return
  fed.ms += now - fed.since
  fed.outputs += 1
  fed.since = decoder && decoder.decodeQueueSize > 0 ? now : undefined
}

/**
 * Copies the store already holds for this frame are left out, so a frame decoded a second time
 * does not make them again.
 */
const missingCopies = (
  { runtime }: DecoderSession,
  frameKey: string,
  copies: ReadonlyMap<string, WantedCopy>,
): WantedCopy[] => {
  const held = runtime.held.get(frameKey)
  return [...copies].filter(([key]) => !held?.copies.has(key)).map(([, wanted]) => wanted)
}

/** What of a wanted frame fits the budget. */
const affordableCopies = (
  session: DecoderSession,
  want: FrameWant,
  position: number,
): WantedCopy[] => {
  const taken: WantedCopy[] = []
  let bytes = 0
  // The most needed copies ask for room first, so that what the budget turns away is the least
  // needed.
  const byNeed = missingCopies(session, want.key, want.copies).sort((a, b) => a.need - b.need)
  for (const wanted of byNeed) {
    const { copy, need } = wanted
    // Nothing is stored until `keepOutput` has made the copies, so the bytes accepted so far are
    // asked for again with each new one: two copies of 8 MB ask for 8, then 16.
    const inUse = makeFrameRoom(bytes + copyBytes(copy), need, session)
    const isOver = inUse > frameBudget()
    const isOnTheWay = need === want.need && comesOutAnyway(session, position)
    // Two kinds of copy are kept even over budget: those needed now, and those at the want's own
    // need whose frame comes out anyway on the way to one needed now.
    if (isOver && need > NEEDED_NOW && !isOnTheWay) {
      markBudgetLost(session.runtime, want.key)
      continue
    }
    if (isOver) reportFrameBudgetMinimum(inUse)
    bytes += copyBytes(copy)
    taken.push(wanted)
  }
  return taken
}

/** A frame beyond what was asked is kept while there is room: it may be wanted next. */
const spareCopies = (session: DecoderSession, frameKey: string): WantedCopy[] => {
  const taken: WantedCopy[] = []
  let bytes = 0
  for (const wanted of missingCopies(session, frameKey, session.copies)) {
    const extra = bytes + copyBytes(wanted.copy)
    // A copy that does not fit is passed over without ending the loop, since a smaller one may
    // still fit.
    if (makeFrameRoom(extra, NOT_NEEDED, session) > frameBudget()) continue
    bytes = extra
    taken.push(wanted)
  }
  return taken
}

/** Undefined when nobody waits for the frame, and none when it was only to be decoded. */
const copiesToKeep = (session: DecoderSession, position: number): FrameCopy[] | undefined => {
  const { runtime, asset, fedFor } = session
  const key = frameKeyOf(asset, position)
  const want = runtime.wanted.get(key)
  // An unwanted frame up to `fedFor` was decoded on the way to another one, so it leaves no spare
  // copies.
  const spare = position > fedFor ? spareCopies : () => []
  const taken = want ? affordableCopies(session, want, position) : spare(session, key)
  // An empty list still reaches `storeFrameCopies`, whereas undefined drops the position. It is
  // given when the want asks for no copies and the store holds no record of the frame yet.
  const answersDecodeOnly = want?.copies.size === 0 && !runtime.held.has(key)
  return taken.length > 0 || answersDecodeOnly ? taken.map(({ copy }) => copy) : undefined
}

/** One decoded frame may stand for several positions. */
const keepOutput = (
  session: DecoderSession,
  output: DecodedOutput,
  positions: readonly number[],
): void => {
  const { runtime, asset, id: from } = session
  const kept = positions.flatMap((position) => {
    const copies = copiesToKeep(session, position)
    return copies ? [{ position, copies }] : []
  })
  const allCopies = kept.flatMap(({ copies }) => copies)
  const startedAt = performance.now()
  // An output that needs no copies is closed here. `delivered` counts outputs that gave copies,
  // not the copies themselves.
  if (allCopies.length === 0) output.close()
  else session.delivered += 1
  const made = allCopies.length > 0 ? output.copy(allCopies) : []
  for (const { position, copies } of kept) {
    // The textures follow the order of `allCopies`, so each position takes its share from the
    // front: with 2 copies for the first position and 1 for the second, the first gets textures 0
    // and 1, the second gets 2.
    const textures = made.splice(0, copies.length)
    storeFrameCopies(runtime, asset, position, { copies, textures, from, startedAt })
  }
}

/** Changes nothing; the budget may still turn the frame away. */
export const isOutputWanted = (session: DecoderSession, timestamp: number): boolean => {
  try {
    const { position, isShown } = locateOutput(session, timestamp)
    const key = frameKeyOf(session.asset, position)
    const want = session.runtime.wanted.get(key)
    // Follows the `fedFor` rule of `copiesToKeep`; if the two differed, pixels would be read for
    // frames that are then dropped, or not read for spares that are kept.
    if (!isShown || (!want && position <= session.fedFor)) return false
    return missingCopies(session, key, (want ?? session).copies).length > 0
  } catch {
    // A frame that cannot be placed fails its session when it is taken.
    return false
  }
}

/** Takes one decoded frame: finds out which it is, and keeps the copies that somebody wants. */
export const takeOutput = (session: DecoderSession, output: DecodedOutput): void => {
  if (session.closed) {
    output.close()
    return
  }
  const { runtime, asset, id, decoder } = session
  const now = performance.now()
  // Counted before the frame is placed, because `takeError` tells a failed creation by this number
  // still being 0.
  session.outputs += 1
  session.activeAt = now
  countBusyTime(session, now)
  try {
    const { position, isShown } = matchOutput(session, output.timestamp)
    const decodeQueueSize = decoder?.decodeQueueSize ?? 0
    videoTrace.DECODE_OUTPUT({ decoder: id, frameNumber: position, decodeQueueSize })
    // Has to come before `keepOutput`, which may mark the frame as lost to the budget again.
    if (isShown) runtime.budgetLost.delete(frameKeyOf(asset, position))
    // The positions passed over come first, then the frame's own if it is shown. With no positions
    // at all, `keepOutput` closes the output.
    keepOutput(session, output, [...passOver(session, position), ...(isShown ? [position] : [])])
  } catch (error) {
    output.close()
    failDecoder(session, error)
    return
  }
  scheduleVideoDispatch(runtime)
}
