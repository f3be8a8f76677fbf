/*
 * Plans one round of decoding by walking two lists side by side: the wants that have no decoder
 * yet, sorted by need, and the coming moments of the playheads, nearest first. Before a moment is
 * pulled, the wants that are needed at least as much get their sessions. A pull is first examined,
 * then checked against the byte budget, and only then recorded in the store and started. Wants
 * that are needed now pass without a budget check; the first later want or pull that is refused
 * ends the round.
 */
import type { VideoAsset } from '../../containers/index.ts'
import { videoTrace } from '../../decoder-reports/index.ts'
import { assignDecoderSession, chooseDecoderSession } from '../decoding/assign-session.ts'
import type { SessionChoice } from '../decoding/assign-session.ts'
import { comesOutAnyway, isInFlight } from '../decoding/session-reach.ts'
import { frameCopyKey, copyBytes, fullSizeKeyOf } from '../state/frame-copies.ts'
import type { FrameCopy } from '../state/frame-copies.ts'
import { createWant, positionOfRequest } from '../state/frame-requests.ts'
import { continueVideoDispatch, MOST_LOOKED_AT } from '../state/frame-store.ts'
import type { FrameRequest, FrameWant, VideoFrameStore } from '../state/frame-store.ts'
import { NEEDED_NOW, needAhead, secondsAhead } from '../state/needs.ts'
import { frameKeyOf } from '../state/positions.ts'
import {
  bytesAtNeed,
  copyNeed,
  decoderMemoryBytes,
  frameBudget,
  markBudgetLost,
  moveNeededBytes,
} from './frame-bytes.ts'
import { copyFromHeldFrame, decodingNeed, needsDecoding } from './held-copies.ts'
import { nearestUpcoming } from './upcoming-frames.ts'
import type { NearestUpcoming } from './upcoming-frames.ts'

type Stop = {
  reason: 'budget' | 'end'
  need: number
  dueMs: number
  request?: { asset: VideoAsset; position: number }
}

const isAheadElsewhere = (store: VideoFrameStore, asset: VideoAsset): boolean =>
  [...store.wanted.values()].some((want) => want.asset.key === asset.key && want.pulls.size > 0)

/**
 * Two things are limited separately here: a deferral is counted once per asset until a pull of it
 * starts again, and a stop is traced only when its reason differs from the last one.
 */
const reportStop = (store: VideoFrameStore, { reason, need, dueMs, request }: Stop): void => {
  const place = {
    assetId: request?.asset.assetId ?? '',
    frameNumber: request?.position ?? -1,
  }
  const { deferred, stats } = store
  if (request && !deferred.has(place.assetId) && !isAheadElsewhere(store, request.asset)) {
    deferred.add(place.assetId)
    stats.lookaheadDeferred += 1
    videoTrace.LOOKAHEAD_DEFERRED({ ...place, deferrals: stats.lookaheadDeferred })
  }
  if (store.lastPullStop === reason) return
  store.lastPullStop = reason
  const budgetBytes = frameBudget()
  videoTrace.PULL_STOP({ reason, ...place, dueMs, keptBytes: bytesAtNeed(need), budgetBytes })
}

/** A decoder that is already needed as much takes no more memory. */
const newDecoderBytes = (asset: VideoAsset, { session }: SessionChoice, need: number): number =>
  session && session.need <= need ? 0 : decoderMemoryBytes(asset)

type Unassigned = { want: FrameWant; need: number }

/**
 * Frames that failed are left out. Needs are compared, not subtracted, since Infinity - Infinity
 * is NaN and would spoil the order.
 */
const unassignedWants = (store: VideoFrameStore): Unassigned[] =>
  [...store.wanted.values()]
    .filter(
      (want) => !isInFlight(want) && !store.failed.has(want.key) && needsDecoding(store, want),
    )
    .map((want) => ({ want, need: decodingNeed(store, want) }))
    .sort((a, b) => (a.need < b.need ? -1 : a.need > b.need ? 1 : 0))

/** Gives sessions to the most needed wants; false when the budget ends it. */
const assignUpTo = (store: VideoFrameStore, wants: Unassigned[], limit: number): boolean => {
  // The list is shared by all calls of one round and shrinks from the front, so each call goes on
  // where the last one stopped.
  while (wants.length > 0 && wants[0]!.need <= limit) {
    const { want, need } = wants[0]!
    const { asset, position } = want
    // A pull since the list was made may have given this want a session.
    if (isInFlight(want)) {
      wants.shift()
      continue
    }
    const choice = chooseDecoderSession(store, asset, position)
    const bytes = newDecoderBytes(asset, choice, need)
    if (need > NEEDED_NOW && bytesAtNeed(need) + bytes > frameBudget()) {
      reportStop(store, { reason: 'budget', need, dueMs: 0 })
      return false
    }
    assignDecoderSession(store, want, choice)
    wants.shift()
  }
  return true
}

type Pull = {
  request: FrameRequest
  key: string
  position: number
  need: number
  /** There is something to decode or to copy. */
  isWork: boolean
  fromHeld: boolean
  choice?: SessionChoice
  extraBytes: number
}

const examinePull = (store: VideoFrameStore, request: FrameRequest, need: number): Pull => {
  const { asset, copies } = request
  const position = positionOfRequest(request)
  const key = frameKeyOf(asset, position)
  const held = store.held.get(key)
  const want = store.wanted.get(key)
  const inFlight = want && isInFlight(want) ? want : undefined
  const isMissing = (copy: FrameCopy): boolean => {
    const copyKey = frameCopyKey(copy)
    return !held?.copies.has(copyKey) && !inFlight?.copies.has(copyKey)
  }
  // A request without copies is still work while its frame is neither held nor in flight.
  const isWork = copies.some(isMissing) || (!held && !inFlight)
  // With the full size held, the missing sizes are made from it and no decoder is chosen.
  const fromHeld = isWork && held !== undefined && held.copies.has(fullSizeKeyOf(asset))
  const chosen = (): SessionChoice =>
    inFlight
      ? { session: inFlight.session!, reason: 'in-flight' }
      : chooseDecoderSession(store, asset, position)
  const choice = isWork && !fromHeld ? chosen() : undefined
  // Only copies that so far count at a weaker need add bytes at this one, so this must be read
  // before notePull changes the needs.
  const copyBytesAbove = copies
    .filter((copy) => copyNeed(store, key, frameCopyKey(copy)) > need)
    .reduce((sum, copy) => sum + copyBytes(copy), 0)
  const extraBytes = copyBytesAbove + (choice ? newDecoderBytes(asset, choice, need) : 0)
  return { request, key, position, need, isWork, fromHeld, choice, extraBytes }
}

/**
 * A pull passes without a budget check when it makes no work, or when its session will put the
 * frame out anyway.
 */
const fitsBudget = ({ isWork, choice, position, need, extraBytes }: Pull): boolean =>
  !isWork ||
  (choice?.session !== undefined && comesOutAnyway(choice.session, position)) ||
  bytesAtNeed(need) + extraBytes <= frameBudget()

const wantFor = (store: VideoFrameStore, { request, key, position }: Pull): FrameWant => {
  const known = store.wanted.get(key)
  if (known) return known
  const want = createWant(request, position)
  store.wanted.set(key, want)
  store.stats.pulled += 1
  return want
}

/** Keeps the frame for this moment of the playhead. */
const notePull = (
  store: VideoFrameStore,
  want: FrameWant,
  pull: Pull,
  { lookahead, entry }: NearestUpcoming,
): void => {
  const { request, need, key } = pull
  const moments = want.pulls.get(lookahead) ?? []
  want.pulls.set(lookahead, moments)
  // Moments stay sorted by ticks, without duplicates. With moments at 100 and 300, an entry at 200
  // goes in at place 1, one at 300 joins the moment at place 1, and one at 400 is appended at
  // place 2.
  const later = moments.findIndex(({ ticks }) => ticks >= entry.ticks)
  const place = later === -1 ? moments.length : later
  if (moments[place]?.ticks !== entry.ticks) {
    moments.splice(place, 0, { ticks: entry.ticks, copies: new Map() })
  }
  for (const copy of request.copies) {
    const copyKey = frameCopyKey(copy)
    moments[place]!.copies.set(copyKey, copy)
    // The need is read before and after the change, so that the bytes move from the old need to
    // the new one. A copy that is already needed as much keeps its need, though the moment has
    // noted it.
    const earlier = copyNeed(store, key, copyKey)
    if ((want.copies.get(copyKey)?.need ?? Infinity) <= need) continue
    want.copies.set(copyKey, { copy, need })
    moveNeededBytes(copyBytes(copy), earlier, copyNeed(store, key, copyKey))
  }
  want.need = Math.min(want.need, need)
  want.callers.add(request.caller)
}

const startPull = (store: VideoFrameStore, want: FrameWant, pull: Pull, dueMs: number): void => {
  const { request, position, need, fromHeld, choice } = pull
  const { asset, copies, caller } = request
  store.deferred.delete(asset.assetId)
  const held = store.held.get(want.key)
  if (fromHeld && held) copyFromHeldFrame(store, held, asset, position, copies, need)
  let from = 'held'
  if (choice) {
    // The want may be an older one under the same key, so it takes the position of this pull
    // before the session is assigned.
    want.position = position
    from = assignDecoderSession(store, want, choice).id
    store.stats.pulledDecodes += 1
  }
  videoTrace.PULL({
    demand: caller,
    assetId: asset.assetId,
    frameNumber: position,
    dueMs,
    decoder: from,
    keptBytes: bytesAtNeed(need),
    budgetBytes: frameBudget(),
  })
}

/** Plans the frames of one coming moment; false when the budget ends the looking ahead. */
const pullMoment = (store: VideoFrameStore, upcoming: NearestUpcoming): boolean => {
  const { lookahead, walk, entry } = upcoming
  const need = needAhead(lookahead, entry.ticks)
  const dueMs = secondsAhead(lookahead, entry.ticks) * 1000
  for (const request of entry.requests) {
    const pull = examinePull(store, request, need)
    if (store.failed.has(pull.key)) continue
    if (!fitsBudget(pull)) {
      // The entry stays at the front of the walk, so a later round meets it again unless the
      // playhead has passed it. Requests of this moment that were pulled before stay pulled.
      markBudgetLost(store, pull.key)
      const { position } = pull
      reportStop(store, {
        reason: 'budget',
        need,
        dueMs,
        request: { asset: request.asset, position },
      })
      return false
    }
    const want = wantFor(store, pull)
    notePull(store, want, pull, upcoming)
    if (pull.isWork) startPull(store, want, pull, dueMs)
  }
  walk.reach = entry.ticks
  // Without this the next call of nearestUpcoming would find the same entry again.
  walk.offered.shift()
  return true
}

/** Decides which wanted and coming frames are decoded, in order of need, as far as they fit. */
export const planVideoDemand = (store: VideoFrameStore): void => {
  const wants = unassignedWants(store)
  for (let looked = 0; ; looked += 1) {
    // The round is cut short after this many moments, and the rest is left to the dispatch that is
    // asked for here.
    if (looked === MOST_LOOKED_AT) {
      continueVideoDispatch(store)
      return
    }
    const upcoming = nearestUpcoming(store.lookaheads)
    if (!upcoming) break
    const need = needAhead(upcoming.lookahead, upcoming.entry.ticks)
    if (!assignUpTo(store, wants, need) || !pullMoment(store, upcoming)) return
  }
  if (assignUpTo(store, wants, Infinity) && store.lookaheads.size > 0) {
    reportStop(store, { reason: 'end', need: Infinity, dueMs: 0 })
  }
}
