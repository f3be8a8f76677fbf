import { videoTrace } from '../../decoder-reports/index.ts'
import { decodingNeed, needsDecoding } from '../planning/held-copies.ts'
import { allDecoderSessions, videoFrameStores } from '../state/frame-store.ts'
import type { DecoderSession } from '../state/frame-store.ts'
import { NEEDED_NOW } from '../state/needs.ts'
import { closeDecoderSession } from './close-session.ts'

/** Browsers give a page only a few decoders; all stores share these. */
export const MOST_DECODERS = 6

/** The most urgent first. */
const PRIORITIES = ['playing', 'visible', 'ahead', 'queued', 'idle'] as const
type Priority = (typeof PRIORITIES)[number]

const urgencyOf = (priority: Priority): number => PRIORITIES.indexOf(priority)

const priorityOf = (need: number, isAhead: boolean): Priority => {
  if (need === NEEDED_NOW) return isAhead ? 'playing' : 'visible'
  return isAhead ? 'ahead' : 'queued'
}

const sessionPriorities = (): Map<DecoderSession, Priority> => {
  const priorities = new Map<DecoderSession, Priority>()
  for (const session of allDecoderSessions()) priorities.set(session, 'idle')
  for (const store of videoFrameStores) {
    for (const want of store.wanted.values()) {
      const { session } = want
      const known = session && priorities.get(session)
      if (!known || !needsDecoding(store, want)) continue
      const priority = priorityOf(decodingNeed(store, want), want.pulls.size > 0)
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

/** Which of two sessions loses its decoder first. */
const compareVictims =
  (priorities: ReadonlyMap<DecoderSession, Priority>) =>
  (a: DecoderSession, b: DecoderSession): number => {
    const [urgencyA, urgencyB] = [urgencyOf(priorities.get(a)!), urgencyOf(priorities.get(b)!)]
    if (urgencyA !== urgencyB) return urgencyB - urgencyA
    if (a.need !== b.need) return a.need > b.need ? -1 : 1
    return a.usedAt - b.usedAt
  }

/** The sessions that may lose their decoders to this one, the first to go first. */
const victimsFor = (asking: DecoderSession): DecoderSession[] => {
  const priorities = sessionPriorities()
  const urgency = urgencyOf(priorities.get(asking) ?? 'idle')
  return [...allDecoderSessions()]
    .filter((session) => {
      if (session === asking || !session.decoder) return false
      const other = urgencyOf(priorities.get(session)!)
      // Among equals, one that has given nothing yet would only lose its work.
      return other > urgency || (other === urgency && session.delivered > 0)
    })
    .sort(compareVictims(priorities))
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

/**
 * Whether the session may have its decoder now. Less urgent sessions are closed for it only when
 * that makes enough room: else they would open again and be closed again without end.
 */
export const acquireDecoderSlot = (session: DecoderSession): boolean => {
  const weight = session.asset.video.planes.kind === 'alpha' ? 2 : 1
  let excess = openDecoderCount() + weight - MOST_DECODERS
  if (excess <= 0) return true
  const closing: DecoderSession[] = []
  for (const victim of victimsFor(session)) {
    if (excess <= 0) break
    closing.push(victim)
    excess -= victim.decoder!.decoders
  }
  if (excess > 0) {
    reportPoolWait(session)
    return false
  }
  for (const victim of closing) closeDecoderSession(victim, 'pooled')
  return true
}
