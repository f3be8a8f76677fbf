/*
 * Turns the states of a project into one whole snapshot followed by patches. A first or switched
 * project is stored in the queue and announced as a version; a later one is compared with
 * `session.project` and goes to the page only as a patch. `session.project` must therefore be the
 * state that was announced last, since the next patch starts from it.
 */
import type { TraceMessageOf, SessionTraceNotice } from '../messages.ts'
import { changeListOf } from './change-list.ts'
import { gzipOf, hashOf } from './compression.ts'
import type { TraceBudget } from './trace-budget.ts'
import type { TraceSession } from './trace-session.ts'

export type ProjectRecorderOptions = {
  budget: TraceBudget
  notify: (notice: SessionTraceNotice) => void
  /** There may be something to upload. */
  wake: () => void
}

const LARGEST_SNAPSHOT_BYTES = 8_388_608

/** Keeps a project whole when a session comes to it, and tells the trace of its changes after that. */
export const createProjectRecorder = ({ budget, notify, wake }: ProjectRecorderOptions) => {
  /** Whether the project is kept, or need not be. */
  const addSnapshot = async (
    session: TraceSession,
    hash: string,
    text: Uint8Array<ArrayBuffer>,
  ): Promise<boolean> => {
    // Coming back to a project already kept stores nothing again but still lets the version be
    // announced.
    if (session.snapshots.has(hash)) return true
    const gzip = await gzipOf(text)
    if (gzip.length > LARGEST_SNAPSHOT_BYTES) {
      const message = `session ${session.sessionId}: snapshot ${hash} is over 8 MiB of gzip; not kept`
      notify({ type: 'note', message })
      // Counts as handled, so the version is announced and later patches build on it although no
      // snapshot is stored.
      return true
    }
    if (!budget.hasRoomFor(hash.length + gzip.length)) {
      budget.fill(session)
      return false
    }
    const place = session.queue.append('snapshot', new TextEncoder().encode(hash), gzip)
    session.snapshots.add(hash)
    session.unsentAhead.push({ type: 'snapshot', hash, ...place })
    wake()
    return true
  }

  return async (
    session: TraceSession,
    { json, switched }: TraceMessageOf<'project'>,
  ): Promise<void> => {
    const { sessionId, project: last } = session
    const text = new TextEncoder().encode(json)
    const hash = await hashOf(text)
    // Compares the text, not the value: the same JSON with other white space gets past this and
    // yields the patch `[]`.
    if (hash === last?.hash) return
    const value: unknown = JSON.parse(json)
    if (last && !switched) {
      const patch = JSON.stringify(changeListOf(last.value, value))
      session.project = { value, hash }
      notify({ type: 'patch', sessionId, from: last.hash, to: hash, patch })
      return
    }
    // Without room `session.project` stays as it was, and no version is announced that lacks its
    // snapshot.
    if (!(await addSnapshot(session, hash, text))) return
    session.project = { value, hash }
    notify({ type: 'version', sessionId, hash })
  }
}
