/*
 * Keeps sessions in the origin's private file system, each in a folder of its own under one common
 * folder. `create` makes a session's folder and has to come before `writeRecord`, which only opens
 * it. The queue's access handle is given to the caller, who must close it, while the record is
 * opened and closed within each call.
 */
import type { StoredSession } from './trace-session.ts'

/** A folder for each session, named after it, with its record and its queue. */

const FOLDER = 'engine-sessions'
const RECORD = 'session.json'
const QUEUE = 'queue.bin'

export type OpenRoot = () => Promise<FileSystemDirectoryHandle>

export type SessionFiles = {
  create: (sessionId: string) => Promise<FileSystemSyncAccessHandle>
  /** Fails when another page holds the session. */
  open: (sessionId: string) => Promise<FileSystemSyncAccessHandle>
  writeRecord: (session: StoredSession) => Promise<void>
  /** Undefined when there is none that can be read. */
  readRecord: (sessionId: string) => Promise<StoredSession | undefined>
  remove: (sessionId: string) => Promise<void>
  list: () => Promise<string[]>
}

export const createSessionFiles = (openRoot: OpenRoot): SessionFiles => {
  const folder = async () => (await openRoot()).getDirectoryHandle(FOLDER, { create: true })

  /** Never makes the session's folder: it may have just been removed. */
  const fileOf = async (sessionId: string, name: string, create: boolean) => {
    const session = await (await folder()).getDirectoryHandle(sessionId)
    return session.getFileHandle(name, { create })
  }

  // A sync access handle locks its file, so opening the queue fails while another page has it
  // open.
  const openQueue = async (sessionId: string, create: boolean) =>
    (await fileOf(sessionId, QUEUE, create)).createSyncAccessHandle()

  return {
    async create(sessionId) {
      await (await folder()).getDirectoryHandle(sessionId, { create: true })
      return openQueue(sessionId, true)
    },

    open: (sessionId) => openQueue(sessionId, false),

    async writeRecord({ sessionId, userId, record }) {
      const handle = await fileOf(sessionId, RECORD, true)
      const file = await handle.createSyncAccessHandle()
      try {
        // Picks the three stored fields, because callers also pass a whole live session with its
        // queue.
        const text = JSON.stringify({ sessionId, userId, record })
        // Without this a shorter record would keep the tail of a longer one and no longer parse.
        file.truncate(0)
        file.write(new TextEncoder().encode(text), { at: 0 })
        file.flush()
      } finally {
        // Also runs when writing fails; an open handle would keep the file locked against the next
        // write.
        file.close()
      }
    },

    async readRecord(sessionId) {
      try {
        const handle = await fileOf(sessionId, RECORD, false)
        const stored: unknown = JSON.parse(await (await handle.getFile()).text())
        // The folder's name wins over the id in the file, so the session is found again where it
        // lies.
        return isStoredSession(stored) ? { ...stored, sessionId } : undefined
      } catch {
        // A missing file, a lock or half-written JSON all end here, and the caller sees no
        // difference.
        return undefined
      }
    },

    async remove(sessionId) {
      // The queue's handle has to be closed before this, as a locked file cannot be removed.
      await (await folder()).removeEntry(sessionId, { recursive: true })
    },

    async list() {
      const names: string[] = []
      for await (const [name, handle] of (await folder()).entries()) {
        if (handle.kind === 'directory') names.push(name)
      }
      return names
    },
  }
}

const isStoredSession = (value: unknown): value is StoredSession => {
  // JSON may hold `null`, which cannot be destructured; it becomes an empty object and fails the
  // check below.
  const { userId, record } = (value ?? {}) as Partial<StoredSession>
  return typeof userId === 'string' && typeof record === 'object' && record !== null
}
