import type { SessionFiles } from './session-files.ts'
import { newTraceQueue, openTraceQueue } from './trace-queue.ts'
import { createTraceSession, sealSession, unsentBytesOf } from './trace-session.ts'
import type { StoredSession, TraceSession } from './trace-session.ts'

export type SessionShelf = ReturnType<typeof createSessionShelf>

/** The sessions whose queues this worker holds. */
export const createSessionShelf = (files: SessionFiles) => {
  const sessions = new Map<string, TraceSession>()
  /** Of sessions that belong to somebody who is not signed in. */
  let setAsideBytes = 0

  /** The last seal may be missing: the page could have died before it. */
  const sealRest = (session: TraceSession, ends: readonly number[]): void => {
    const { queue } = session
    let end = queue.sent
    for (const frame of queue.frames()) {
      end = frame.end
      if (frame.type === 'chunk') session.open.push({ seq: frame.seq, size: 0 })
      if (frame.type !== 'seal') continue
      session.sealedEnd = end
      session.open = []
    }
    queue.cutTo(end)
    sealSession(session, ends)
  }

  const resume = async (sessionId: string, ends: readonly number[]): Promise<void> => {
    const file = await files.open(sessionId).catch(() => undefined)
    // Another page holds the session, or never came to make it.
    if (!file) return
    try {
      const stored = await files.readRecord(sessionId)
      const queue = stored && openTraceQueue(file)
      if (queue) {
        const session = createTraceSession(stored, queue, false)
        sealRest(session, ends)
        sessions.set(sessionId, session)
        return
      }
    } catch (error) {
      file.close()
      throw error
    }
    file.close()
    await files.remove(sessionId)
  }

  return {
    get: (sessionId: string): TraceSession | undefined => sessions.get(sessionId),
    all: (): TraceSession[] => [...sessions.values()],

    get queuedBytes(): number {
      return [...sessions.values()].reduce(
        (sum, session) => sum + unsentBytesOf(session),
        setAsideBytes,
      )
    },

    /** Leaves nothing behind when it fails. */
    async start(stored: StoredSession): Promise<void> {
      const { sessionId } = stored
      let file: FileSystemSyncAccessHandle | undefined
      try {
        file = await files.create(sessionId)
        const session = createTraceSession(stored, newTraceQueue(file), true)
        await files.writeRecord(stored)
        sessions.set(sessionId, session)
      } catch (error) {
        file?.close()
        await files.remove(sessionId).catch(() => undefined)
        throw error
      }
    },

    /** Takes over what earlier pages left; a session that cannot be read does not stop the rest. */
    async resumeAll(
      ends: Record<string, number[]>,
      report: (sessionId: string, error: unknown) => void,
    ): Promise<void> {
      for (const sessionId of await files.list()) {
        if (sessions.has(sessionId)) continue
        const own = Object.hasOwn(ends, sessionId) ? ends[sessionId]! : []
        await resume(sessionId, own).catch((error: unknown) => report(sessionId, error))
      }
    },

    /** Keeps the files for a page on which their owner is signed in. */
    setAside(session: TraceSession): void {
      setAsideBytes += unsentBytesOf(session)
      session.queue.close()
      sessions.delete(session.sessionId)
    },

    async remove({ sessionId, queue }: TraceSession): Promise<void> {
      sessions.delete(sessionId)
      queue.close()
      await files.remove(sessionId)
    },
  }
}
