/*
 * Collects what one drawn picture needs and turns it into wants and decoder goals. Between begin
 * and end, requests fill store.requested and store.queued while lookaheads are registered. The end
 * merges these with waiters and with the pulls of registered lookaheads into a new store.wanted,
 * then derives session goals from it and schedules a dispatch. A smaller need is more urgent, so
 * needs start at NOT_NEEDED and are merged with Math.min.
 */
import { chooseDecoderSession } from '../decoding/assign-session.ts'
import { isInFlight } from '../decoding/session-reach.ts'
import {
  allowBudgetMinimumReport,
  decoderMemoryBytes,
  forgetByteTotals,
  frameBudget,
  frameBytesInUse,
  reportFrameBudgetMinimum,
} from '../planning/frame-bytes.ts'
import { decodingNeed, holdsCopies, needsDecoding } from '../planning/held-copies.ts'
import { upcomingFrames } from '../planning/upcoming-frames.ts'
import { copyBytes, frameCopyKey, fullSizeKeyOf } from '../state/frame-copies.ts'
import { positionOfRequest } from '../state/frame-requests.ts'
import { scheduleVideoDispatch, videoFrameStores } from '../state/frame-store.ts'
import type {
  DecoderSession,
  FrameRequest,
  FrameWant,
  UpcomingWalk,
  VideoFrameStore,
  VideoLookahead,
} from '../state/frame-store.ts'
import { NEEDED_NOW, needAhead, NOT_NEEDED } from '../state/needs.ts'
import { frameKeyOf } from '../state/positions.ts'

/** Opens the statement of all frames that one drawn picture needs, now and later. */
export const beginVideoDemandPass = (store: VideoFrameStore, now: number): void => {
  if (store.isInPass) throw new Error('Video demand pass is already active')
  store.isInPass = true
  // Held frames count as used while their usedPass equals this number, so raising it ends that for
  // the frames of the pass before.
  store.passes += 1
  store.now = now
  store.requested.clear()
  store.queued.clear()
  store.registered.clear()
}

/** Has the coming frames of a playhead prepared; to be repeated in every pass. */
export const registerVideoLookahead = (store: VideoFrameStore, lookahead: VideoLookahead): void => {
  if (!store.isInPass) {
    throw new Error('Frames ahead are requested within a video demand pass')
  }
  const { ticks } = lookahead
  if (!store.lookaheads.has(lookahead)) {
    store.lookaheads.set(lookahead, { after: ticks, offered: [], reach: ticks })
  }
  // Registration holds for one pass; a lookahead missing from this set at the end loses its walk
  // and, through keepPulls, its pulls.
  store.registered.add(lookahead)
  scheduleVideoDispatch(store)
}

/** Leaves a want only what playheads still have before them; false when that is nothing. */
const keepPulls = ({ lookaheads }: VideoFrameStore, want: FrameWant): boolean => {
  want.copies.clear()
  want.need = NOT_NEEDED
  for (const [lookahead, moments] of want.pulls) {
    // Moments must be in rising tick order: with the playhead at 100, moments at 80, 100 and 120
    // leave only 120.
    while (moments[0] && moments[0].ticks <= lookahead.ticks) moments.shift()
    const [first] = moments
    if (first) want.need = Math.min(want.need, needAhead(lookahead, first.ticks))
    if (!first || !lookaheads.has(lookahead)) {
      want.pulls.delete(lookahead)
      continue
    }
    for (const { ticks, copies } of moments) {
      const need = needAhead(lookahead, ticks)
      for (const [copyKey, copy] of copies) {
        const known = want.copies.get(copyKey)?.need ?? NOT_NEEDED
        if (need < known) want.copies.set(copyKey, { copy, need })
      }
    }
  }
  return want.pulls.size > 0
}

const mergeWant = (
  store: VideoFrameStore,
  wanted: Map<string, FrameWant>,
  asked: FrameWant,
): void => {
  const { key, position } = asked
  // A want that keepPulls emptied is taken back from the old map as the same object, so it keeps
  // its session. A new one gets its own collections, or later merges would change the asked want
  // too.
  const want = wanted.get(key) ??
    store.wanted.get(key) ?? { ...asked, copies: new Map(), callers: new Set(), pulls: new Map() }
  wanted.set(key, want)
  for (const [copyKey, { copy, need }] of asked.copies) {
    const known = want.copies.get(copyKey)?.need ?? NOT_NEEDED
    want.copies.set(copyKey, { copy, need: Math.min(known, need) })
  }
  want.need = Math.min(want.need, asked.need)
  want.position = position
  for (const caller of asked.callers) want.callers.add(caller)
}

const rebuildWanted = (store: VideoFrameStore): void => {
  const wanted = new Map<string, FrameWant>()
  // Every old want must be reset before the merges below, since keepPulls would clear the copies
  // that they add.
  for (const want of store.wanted.values()) {
    if (keepPulls(store, want)) wanted.set(want.key, want)
  }
  for (const request of store.requested.values()) mergeWant(store, wanted, request)
  // Waiters ask only once, so their wants are merged again in each pass until they settle.
  for (const waiters of store.waiters.values()) {
    for (const { want } of waiters) mergeWant(store, wanted, want)
  }
  for (const queued of store.queued.values()) mergeWant(store, wanted, queued)
  store.wanted = wanted
}

/**
 * The goal is the furthest position still to be decoded, while the copies come from the furthest
 * want of the session. With in-flight wants at 12 and 15 undecoded and one at 20 held, the goal is
 * 15 and the copies are those of 20.
 */
const setSessionGoals = (store: VideoFrameStore): void => {
  const furthest = new Map<DecoderSession, number>()
  const satisfied = new Map<DecoderSession, number>()
  for (const session of store.sessions) {
    session.goal = -Infinity
    session.need = NOT_NEEDED
    session.copies = new Map()
  }
  for (const want of store.wanted.values()) {
    const { session, position, need } = want
    if (!session || session.closed) continue
    if (position >= (furthest.get(session) ?? -Infinity)) {
      furthest.set(session, position)
      session.copies = want.copies
    }
    if (needsDecoding(store, want)) {
      if (!isInFlight(want)) continue
      session.goal = Math.max(session.goal, position)
      session.need = Math.min(session.need, decodingNeed(store, want))
    } else if (want.pulls.size > 0) {
      satisfied.set(session, Math.max(satisfied.get(session) ?? 0, need))
    }
  }
  // A session with nothing to decode takes the least urgent need among its satisfied pulled wants:
  // needs of 3 and 7 give 7. One with a goal keeps the need of its decoding.
  for (const [session, need] of satisfied) {
    if (session.goal === -Infinity) session.need = need
  }
}

const isHeld = (
  { held }: VideoFrameStore,
  { asset, frameNumber, copies }: FrameRequest,
): boolean => {
  const frame = held.get(frameKeyOf(asset, frameNumber))
  return (
    frame !== undefined &&
    (frame.copies.has(fullSizeKeyOf(asset)) || holdsCopies(frame, copies.map(frameCopyKey)))
  )
}

/** Keeps the decoder that a playhead will need next, although it has nothing to do right now. */
const keepNextSession = (
  store: VideoFrameStore,
  lookahead: VideoLookahead,
  walk: UpcomingWalk,
): void => {
  for (const { ticks, requests } of upcomingFrames(lookahead, walk)) {
    const missing = requests.filter((request) => !isHeld(store, request))
    if (missing.length === 0) continue
    for (const request of missing) {
      const { session } = chooseDecoderSession(store, request.asset, positionOfRequest(request))
      if (session?.goal !== -Infinity) continue
      session.need = Math.min(session.need, needAhead(lookahead, ticks))
    }
    // Only the first moment with a missing frame keeps a decoder; later moments do not count.
    return
  }
}

/**
 * These marks last only as long as their frame is wanted, so a frame asked for again later starts
 * without them.
 */
const forgetUnwanted = (store: VideoFrameStore): void => {
  const { wanted, held, bareFrames } = store
  for (const keys of [store.failed, store.retried, store.softwareOnly]) {
    for (const key of keys.keys()) if (!wanted.has(key)) keys.delete(key)
  }
  for (const key of bareFrames) {
    const isBare = held.get(key)?.copies.size === 0
    if (isBare && wanted.has(key)) continue
    if (isBare) held.delete(key)
    bareFrames.delete(key)
  }
}

const isNeededNow = ({ need }: { need: number }): boolean => need === NEEDED_NOW

const bytesNeededNow = (store: VideoFrameStore): number => {
  let bytes = 0
  const serving = new Set<DecoderSession>()
  for (const want of store.wanted.values()) {
    if (!isNeededNow(want)) continue
    for (const { copy, need } of want.copies.values()) {
      if (need === NEEDED_NOW) bytes += copyBytes(copy)
    }
    const { session } = want
    if (session && !session.closed && needsDecoding(store, want)) serving.add(session)
  }
  // Each session counts once, however many wants it serves. A coded size of 1920 by 1080 without
  // alpha and with a decoderHold of 4 takes 5 times 3,110,400, which is 15,552,000 bytes.
  for (const { asset } of serving) bytes += decoderMemoryBytes(asset)
  return bytes
}

const checkBudgetMinimum = (store: VideoFrameStore): void => {
  const required = [...videoFrameStores].reduce((sum, one) => sum + bytesNeededNow(one), 0)
  const sources = [...store.wanted.values()].filter(isNeededNow).length
  if (required > frameBudget()) reportFrameBudgetMinimum(required, sources)
  else if (frameBytesInUse() <= frameBudget()) allowBudgetMinimumReport()
}

/** Closes the statement: what it does not name, and no playhead is coming to, may go. */
export const endVideoDemandPass = (store: VideoFrameStore): void => {
  if (!store.isInPass) throw new Error('Video demand pass is not active')
  store.isInPass = false
  for (const lookahead of store.lookaheads.keys()) {
    if (!store.registered.has(lookahead)) store.lookaheads.delete(lookahead)
  }
  // The order matters: goals are read from the rebuilt wants, and keepNextSession looks for
  // sessions left without a goal. Dropped lookaheads must be gone before, so that keepPulls lets
  // go of their pulls.
  rebuildWanted(store)
  setSessionGoals(store)
  for (const [lookahead, walk] of store.lookaheads) keepNextSession(store, lookahead, walk)
  forgetUnwanted(store)
  forgetByteTotals()
  checkBudgetMinimum(store)
  scheduleVideoDispatch(store)
}
