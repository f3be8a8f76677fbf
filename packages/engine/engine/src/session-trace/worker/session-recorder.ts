/*
 * Takes the page's messages one at a time and changes the matching session: chunks and projects go
 * through their recorders, under a budget shared by all sessions, and the rest is handled here.
 * `start` or `resume` must have put a session on the shelf first, as messages for an unknown one
 * are ignored. Whatever may give the uploader something to do ends in `wake`.
 */
import type { SessionTraceMessage, TraceMessageOf, SessionTraceNotice } from '../messages.ts'
import { createChunkRecorder } from './chunk-recorder.ts'
import { createProjectRecorder } from './project-recorder.ts'
import type { SessionFiles } from './session-files.ts'
import type { SessionShelf } from './session-shelf.ts'
import { createTraceBudget } from './trace-budget.ts'
import { sealSession } from './trace-session.ts'
import type { TraceSession } from './trace-session.ts'

export type RecorderOptions = {
  shelf: SessionShelf
  files: SessionFiles
  notify: (notice: SessionTraceNotice) => void
  /** There may be something to upload. */
  wake: () => void
}

/** Puts what the page sends into the queues. */
export const createSessionRecorder = ({ shelf, files, notify, wake }: RecorderOptions) => {
  const budget = createTraceBudget(shelf, notify)
  const addChunk = createChunkRecorder(budget, notify)
  const noteProject = createProjectRecorder({ budget, notify, wake })
  let hasResumed = false

  const start = async ({ sessionId, userId, record, ...message }: TraceMessageOf<'start'>) => {
    // Set before the shelf is touched, so the new budget holds even when this session cannot be
    // started.
    budget.set(message.budget)
    try {
      await shelf.start({ sessionId, userId, record })
    } catch (error) {
      notify({ type: 'unavailable', sessionId, reason: String(error) })
    }
  }

  /** The page may have taken the first of these pieces on itself. */
  const cut = (
    session: TraceSession,
    { type, firstUnclaimedSeq }: TraceMessageOf<'flush' | 'end'>,
  ) => {
    // With chunks 5 to 9 open and `firstUnclaimedSeq` 8, the page may have taken 5 to 7. The seal
    // then gets 8 as a boundary, and the piece is marked as awaited until a `claimed` message
    // settles it. With `firstUnclaimedSeq` 5 nothing is claimed and the seal gets no boundary.
    const isClaimed = session.open.some(({ seq }) => seq < firstUnclaimedSeq)
    const piece = sealSession(session, isClaimed ? [firstUnclaimedSeq] : [])
    if (isClaimed) session.claims.set(piece, 'awaited')
    if (type === 'end') session.isLive = false
    wake()
  }

  const addContext = async (session: TraceSession, { context }: TraceMessageOf<'context'>) => {
    // Replaces the earlier context as a whole, first in memory and then on disk.
    session.record = { ...session.record, context }
    await files.writeRecord(session)
    wake()
  }

  const resume = async ({ ends }: TraceMessageOf<'resume'>): Promise<void> => {
    if (hasResumed) return
    // Set before the first wait, so a second `resume` that comes during the first does nothing.
    hasResumed = true
    await shelf.resumeAll(ends, (sessionId, error) =>
      notify({ type: 'note', message: `session ${sessionId}: ${String(error)}` }),
    )
    wake()
  }

  return async (message: SessionTraceMessage): Promise<void> => {
    if (message.type === 'start') return start(message)
    if (message.type === 'resume') return resume(message)
    if (message.type === 'auth') return
    const session = shelf.get(message.sessionId)
    if (!session) return
    // Comes before the check for `isLive`: the claim on a session's last piece can arrive after
    // `end`.
    if (message.type === 'claimed') {
      session.claims.set(message.n, message.stored ? 'stored' : 'not stored')
      wake()
      return
    }
    if (!session.isLive) return
    switch (message.type) {
      case 'chunk':
        // A full session still takes markers, but no other chunks and no projects.
        if (session.isFull && !message.marker) return
        return budget.orFull(session, () => addChunk(session, message))
      case 'project':
        if (session.isFull) return
        return budget.orFull(session, () => noteProject(session, message))
      case 'context':
        return addContext(session, message)
      case 'seal':
        sealSession(session)
        wake()
        return
      // Only `flush` and `end` get here. Both cut the open chunks, and `end` also closes the
      // session to further recording.
      default:
        cut(session, message)
    }
  }
}
