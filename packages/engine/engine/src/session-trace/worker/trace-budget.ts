import type { SessionTraceNotice } from '../messages.ts'
import type { SessionShelf } from './session-shelf.ts'
import { FRAME_HEAD_BYTES } from './trace-frames.ts'
import type { TraceSession } from './trace-session.ts'

/** What all queues together may take on disk. */
export type TraceBudget = {
  set(bytes: number): void
  hasRoomFor(payloadBytes: number): boolean
  /** From here on only what ends the session is taken. */
  fill(session: TraceSession): void
  /** Whatever goes wrong with a trace ends that trace, and nothing else. */
  orFull(session: TraceSession, work: () => Promise<void>): Promise<void>
}

export const createTraceBudget = (
  shelf: SessionShelf,
  notify: (notice: SessionTraceNotice) => void,
): TraceBudget => {
  let budget = 0

  const fill = (session: TraceSession): void => {
    if (session.isFull) return
    session.isFull = true
    notify({ type: 'full', sessionId: session.sessionId, budget })
  }

  return {
    set(bytes) {
      budget = bytes
    },
    hasRoomFor: (payloadBytes) => shelf.queuedBytes + FRAME_HEAD_BYTES + payloadBytes <= budget,
    fill,
    async orFull(session, work) {
      try {
        await work()
      } catch (error) {
        notify({ type: 'note', message: `session ${session.sessionId}: ${String(error)}` })
        fill(session)
      }
    },
  }
}
