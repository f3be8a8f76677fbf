/*
 * Decides which decoder session decodes a wanted frame and records that decision.
 * `chooseDecoderSession` only compares costs, counted in samples still to feed;
 * `assignDecoderSession` then creates a session, restarts one at a later keyframe or extends its
 * present run. The assignment doesn't check the choice again, so it must be made while the choice
 * still fits the session's state. Goal, need and callers build up on the session as more wants
 * join it.
 */
import type { VideoAsset } from '../../containers/index.ts'
import { videoTrace } from '../../decoder-reports/index.ts'
import {
  decoderMemoryBytes,
  frameBudget,
  moveNeededBytes,
  reportFrameBudgetMinimum,
} from '../planning/frame-bytes.ts'
import { makeFrameRoom } from '../planning/frame-room.ts'
import { decodingNeed } from '../planning/held-copies.ts'
import { nextUse } from '../state/frame-store.ts'
import type { DecoderSession, FrameWant, VideoFrameStore } from '../state/frame-store.ts'
import { NEEDED_NOW, NOT_NEEDED } from '../state/needs.ts'
import {
  firstPositionFrom,
  frameKeyOf,
  keyframeAtPosition,
  repetitionOf,
  repetitionOfSample,
  sampleAtPosition,
} from '../state/positions.ts'
import { canStillOutput, samplesUntil } from './session-reach.ts'

export type SessionChoice =
  | { session: DecoderSession; reason: 'in-flight' | 'forward' | 'jump' }
  | { session?: undefined; reason: 'new' }

/**
 * Shared by all stores. Numbers start at 1, so a missing retry mark, read as 0, rules out no
 * session.
 */
let lastSequence = 0

/** Sessions made from now on have a higher sequence. */
export const lastSessionSequence = (): number => lastSequence

type Target = { position: number; sample: number; keyframe: number }

/** Samples to feed when the session goes on to the target in its present run. */
const forwardCost = (session: DecoderSession, { position, sample, keyframe }: Target): number => {
  // A run that began after the target's keyframe lacks the data the target depends on.
  if (!canStillOutput(session, position) || keyframe < session.startKeyframe) return Infinity
  const { goal, nextSubmitSample } = session
  const planned = goal === -Infinity ? 0 : samplesUntil(session, goal)
  // Samples already fed or planned for the present goal are free. For sample 20 with 12 next to
  // feed and a plan up to 16, the cost is 21 - 16 = 5; for sample 10 it is 0.
  return Math.max(0, sample + 1 - Math.max(nextSubmitSample, planned))
}

/** Samples to feed when the session, free of other work, starts again at the target's keyframe. */
const jumpCost = (session: DecoderSession, { sample, keyframe }: Target): number => {
  const { asset, goal, nextSubmitSample, startKeyframe, outputLoop, flush } = session
  const isBusy = goal !== -Infinity && canStillOutput(session, goal)
  // A jump only goes forward, and only when no goal is outstanding and no flush is under way.
  if (isBusy || flush || keyframe < nextSubmitSample) return Infinity
  const repetition = repetitionOfSample(asset, keyframe)
  // Just after a start or jump nothing has been fed, and the sample before the next one would lie
  // ahead of the run, so the start keyframe stands in.
  const lastFed = Math.max(startKeyframe, nextSubmitSample - 1)
  const isSameRepetition =
    repetition === outputLoop && repetition === repetitionOfSample(asset, lastFed)
  return isSameRepetition ? sample + 1 - keyframe : Infinity
}

/** The session that gives the frame with the least decoding, if one beats a new session. */
export const chooseDecoderSession = (
  store: VideoFrameStore,
  asset: VideoAsset,
  position: number,
): SessionChoice => {
  const sample = sampleAtPosition(asset, position)
  const keyframe = keyframeAtPosition(asset, position)
  const target = { position, sample, keyframe }
  const retryMark = store.retried.get(frameKeyOf(asset, position)) ?? 0
  // A new session feeds everything from the keyframe to the target: keyframe 48 and sample 50 cost
  // 3.
  let least = sample + 1 - keyframe
  let choice: SessionChoice = { reason: 'new' }
  for (const session of store.sessions) {
    if (session.asset.key !== asset.key || session.sequence <= retryMark) continue
    // A flushing session can serve only samples it has already been given.
    if (session.flush && sample >= session.nextSubmitSample) continue
    const forward = forwardCost(session, target)
    const jump = jumpCost(session, target)
    const cost = Math.min(forward, jump)
    // A tie with a new session goes to the existing one, which matters because a jump costs
    // exactly as much as a new session. Among existing sessions a tie keeps the earlier one.
    if (choice.session ? cost >= least : cost > least) continue
    least = cost
    const reason = jump < forward ? 'jump' : cost === 0 ? 'in-flight' : 'forward'
    choice = { session, reason }
  }
  return choice
}

const newDecoderSession = (
  store: VideoFrameStore,
  asset: VideoAsset,
  position: number,
  need: number,
): DecoderSession => {
  lastSequence += 1
  const keyframe = keyframeAtPosition(asset, position)
  const now = performance.now()
  const session: DecoderSession = {
    id: `d${lastSequence}`,
    sequence: lastSequence,
    runtime: store,
    asset,
    software: store.softwareOnly.has(frameKeyOf(asset, position)),
    poolWaitReported: false,
    delivered: 0,
    closed: false,
    startKeyframe: keyframe,
    nextOutputFrame: firstPositionFrom(asset, keyframe),
    outputAhead: new Set(),
    outOfOrder: false,
    nextSubmitSample: keyframe,
    outputHighWater: -1,
    outputLoop: repetitionOf(asset, position),
    goal: -Infinity,
    need: NOT_NEEDED,
    copies: new Map(),
    inFlight: 0,
    givenNow: { sample: keyframe, frame: -Infinity },
    fedFor: -Infinity,
    callers: new Set(),
    submitting: false,
    outputs: 0,
    fed: { ms: 0, outputs: 0 },
    createdAt: now,
    activeAt: now,
    usedAt: nextUse(),
    skippedOutput: [],
  }
  store.sessions.push(session)
  const inUse = makeFrameRoom(0, need, session)
  // Room beyond the budget is reported only for a frame needed now.
  if (need === NEEDED_NOW && inUse > frameBudget()) reportFrameBudgetMinimum(inUse)
  return session
}

/** The platform decoder stays: the new keyframe restarts it. What it was fed still comes out. */
const jumpTo = (session: DecoderSession, position: number): void => {
  const { asset, nextOutputFrame: from } = session
  const keyframe = keyframeAtPosition(asset, position)
  const to = firstPositionFrom(asset, keyframe)
  // Frames between the old and new positions are noted as skipped. Going from 30 to 48 records
  // that gap, and the loop below then drops 40 from `outputAhead` but keeps 50.
  if (to > from) session.skippedOutput.push({ from, to })
  session.startKeyframe = keyframe
  session.nextSubmitSample = keyframe
  // The expected output never moves backwards.
  session.nextOutputFrame = Math.max(from, to)
  session.fedFor = position
  session.inFlight = 0
  session.idle = undefined
  session.readStartedAt = undefined
  for (const ahead of session.outputAhead) {
    if (ahead < session.nextOutputFrame) session.outputAhead.delete(ahead)
  }
  videoTrace.DECODER({
    decoder: session.id,
    event: 'jump',
    assetId: asset.assetId,
    frameNumber: position,
    reason: 'assigned',
  })
}

const addCallers = (
  session: DecoderSession,
  { callers, asset, position }: FrameWant,
  reason: SessionChoice['reason'],
): void => {
  for (const demand of callers) {
    // A caller is traced once per session, however many of its frames the session takes on.
    if (session.callers.has(demand)) continue
    session.callers.add(demand)
    videoTrace.DECODER_ASSIGN({
      decoder: session.id,
      demand,
      assetId: asset.assetId,
      frameNumber: position,
      reason,
    })
  }
}

export const assignDecoderSession = (
  store: VideoFrameStore,
  want: FrameWant,
  choice: SessionChoice,
): DecoderSession => {
  const { asset, position } = want
  const need = decodingNeed(store, want)
  const session = choice.session ?? newDecoderSession(store, asset, position, need)
  if (choice.reason === 'jump') jumpTo(session, position)
  want.session = session
  session.usedAt = nextUse()
  // The copies follow the farthest want. With a goal of 40, a want at 44 replaces them and raises
  // the goal, while one at 36 changes neither.
  if (position >= session.goal) session.copies = want.copies
  session.goal = Math.max(session.goal, position)
  const earlierNeed = session.need
  // Need can only fall here, towards the more pressing value. The earlier value is kept so the
  // decoder's memory can be moved from that need to the new one; a new session starts from
  // `NOT_NEEDED`.
  session.need = Math.min(earlierNeed, need)
  moveNeededBytes(decoderMemoryBytes(asset), earlierNeed, session.need)
  addCallers(session, want, choice.reason)
  return session
}
