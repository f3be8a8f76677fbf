import { needsDecoding } from '../planning/held-copies.ts'
import { allDecoderSessions, videoFrameStores } from '../state/frame-store.ts'
import type { DecoderSession, FrameWant } from '../state/frame-store.ts'
import { NEEDED_NOW } from '../state/needs.ts'
import { videoTrace } from '../video-trace.ts'
import { closeDecoderSession } from './close-session.ts'

/** Browsers give a page only a few decoders; all stores share these. */
export const MOST_DECODERS = 6

/** The most urgent first. */
const PRIORITIES = ['playing', 'visible', 'ahead', 'queued', 'idle'] as const
type Priority = (typeof PRIORITIES)[number]

const urgencyOf = (priority: Priority): number => PRIORITIES.indexOf(priority)

const priorityOf = ({ need, pulls }: FrameWant): Priority => {
  const isAhead = pulls.size > 0
  if (need === NEEDED_NOW) return isAhead ? 'playing' : 'visible'
  return isAhead ? 'ahead' : 'queued'
}

export const sessionPriorities = (): Map<DecoderSession, Priority> => {
  const priorities = new Map<DecoderSession, Priority>()
  for (const session of allDecoderSessions()) priorities.set(session, 'idle')
  for (const store of videoFrameStores) {
    for (const want of store.wanted.values()) {
      const { session } = want
      const known = session && priorities.get(session)
      if (!known || !needsDecoding(store, want)) continue
      const priority = priorityOf(want)
      if (urgencyOf(priority) < urgencyOf(known)) priorities.set(session, priority)
    }
  }
  return priorities
}

/** A picture with transparency takes two. */
export const openDecoderCount = (): number => {
  let count = 0
  for (const { decoder } of allDecoderSessions()) count += decoder?.decoders ?? 0
  return count
}

const isGivenUpBefore = (
  a: DecoderSession,
  b: DecoderSession,
  priorities: ReadonlyMap<DecoderSession, Priority>,
): boolean => {
  const [urgencyA, urgencyB] = [urgencyOf(priorities.get(a)!), urgencyOf(priorities.get(b)!)]
  if (urgencyA !== urgencyB) return urgencyA > urgencyB
  return a.need === b.need ? a.usedAt < b.usedAt : a.need > b.need
}

const findVictim = (
  asking: DecoderSession,
  priorities: ReadonlyMap<DecoderSession, Priority>,
): DecoderSession | undefined => {
  const urgency = urgencyOf(priorities.get(asking) ?? 'idle')
  let victim: DecoderSession | undefined
  for (const session of allDecoderSessions()) {
    if (session === asking || !session.decoder) continue
    const other = urgencyOf(priorities.get(session)!)
    // Among equals, one that has given nothing yet would only lose its work.
    const mayGo = other > urgency || (other === urgency && session.delivered > 0)
    if (mayGo && (!victim || isGivenUpBefore(session, victim, priorities))) victim = session
  }
  return victim
}

const reportPoolWait = (session: DecoderSession): void => {
  if (session.poolWaitReported) return
  session.poolWaitReported = true
  videoTrace.DECODER_POOL_WAIT({
    decoder: session.id,
    assetId: session.asset.assetId,
    frameNumber: session.goal,
    open: openDecoderCount(),
  })
}

/** Whether the session may have its decoder now; closes less urgent ones for it. */
export const acquireDecoderSlot = (session: DecoderSession): boolean => {
  const weight = session.asset.video.planes.kind === 'alpha' ? 2 : 1
  if (openDecoderCount() + weight <= MOST_DECODERS) return true
  const priorities = sessionPriorities()
  while (openDecoderCount() + weight > MOST_DECODERS) {
    const victim = findVictim(session, priorities)
    if (!victim) {
      reportPoolWait(session)
      return false
    }
    closeDecoderSession(victim, 'pooled')
  }
  return true
}
