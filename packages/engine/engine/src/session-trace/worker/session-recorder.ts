import { encodeChunkBatch, groupChunksBySize } from '../chunk-batch.ts'
import type { SessionTraceMessage, SessionTraceNotice } from '../messages.ts'
import { changeListOf } from './change-list.ts'
import { gzipOf, hashOf } from './compression.ts'
import type { SessionFiles } from './session-files.ts'
import type { SessionShelf } from './session-shelf.ts'
import { FRAME_HEAD_BYTES, numbersAsBytes } from './trace-queue.ts'
import { sealSession } from './trace-session.ts'
import type { TraceSession } from './trace-session.ts'

type Message<Type extends SessionTraceMessage['type']> = Extract<
  SessionTraceMessage,
  { type: Type }
>

export type RecorderOptions = {
  shelf: SessionShelf
  files: SessionFiles
  notify: (notice: SessionTraceNotice) => void
  /** There may be something to upload. */
  wake: () => void
}

const LARGEST_SNAPSHOT_BYTES = 8_388_608

/** Puts what the page sends into the queues. */
export const createSessionRecorder = ({ shelf, files, notify, wake }: RecorderOptions) => {
  let budget = 0
  let hasResumed = false

  const note = (sessionId: string, text: string): void =>
    notify({ type: 'note', message: `session ${sessionId}: ${text}` })

  const fill = (session: TraceSession): void => {
    if (session.isFull) return
    session.isFull = true
    notify({ type: 'full', sessionId: session.sessionId, budget })
  }

  /** Whatever goes wrong with a trace ends that trace, and nothing else. */
  const orFull = async (session: TraceSession, work: () => Promise<void>): Promise<void> => {
    try {
      await work()
    } catch (error) {
      note(session.sessionId, String(error))
      fill(session)
    }
  }

  const hasRoomFor = (payloadBytes: number): boolean =>
    shelf.queuedBytes + FRAME_HEAD_BYTES + payloadBytes <= budget

  const start = async ({ sessionId, userId, record, ...message }: Message<'start'>) => {
    budget = message.budget
    try {
      await shelf.start({ sessionId, userId, record })
    } catch (error) {
      notify({ type: 'unavailable', sessionId, reason: String(error) })
    }
  }

  /** The last group may still grow. */
  const announceGroups = async (session: TraceSession): Promise<void> => {
    const { sessionId, open, sealedPieces, announcedGroups } = session
    const groups = groupChunksBySize(open.map(({ size }) => size)).slice(0, -1)
    for (const [index, group] of groups.entries()) {
      if (index < announcedGroups) continue
      const chunks = session.unannounced.splice(0, group.length)
      session.announcedGroups += 1
      notify({
        type: 'ready',
        sessionId,
        n: sealedPieces + index,
        firstSeq: chunks[0]!.seq,
        lastSeq: chunks.at(-1)!.seq,
        gzip: await gzipOf(encodeChunkBatch(chunks)),
      })
    }
  }

  const addChunk = async (session: TraceSession, { seq, chunk, marker }: Message<'chunk'>) => {
    const payload = [numbersAsBytes([seq]), chunk]
    if (!marker && !hasRoomFor(chunk.length + 4)) {
      fill(session)
      return
    }
    session.queue.append('chunk', ...payload)
    session.open.push({ seq, size: chunk.length })
    session.unannounced.push({ seq, chunk })
    await announceGroups(session)
  }

  /** Whether the project is kept, or need not be. */
  const addSnapshot = async (
    session: TraceSession,
    hash: string,
    text: Uint8Array<ArrayBuffer>,
  ): Promise<boolean> => {
    if (session.snapshots.has(hash)) return true
    const gzip = await gzipOf(text)
    if (gzip.length > LARGEST_SNAPSHOT_BYTES) {
      note(session.sessionId, `snapshot ${hash} is over 8 MiB of gzip; not kept`)
      return true
    }
    if (!hasRoomFor(hash.length + gzip.length)) {
      fill(session)
      return false
    }
    const place = session.queue.append('snapshot', new TextEncoder().encode(hash), gzip)
    session.snapshots.add(hash)
    session.unsentAhead.push({ type: 'snapshot', hash, ...place })
    wake()
    return true
  }

  const noteProject = async (session: TraceSession, { json, switched }: Message<'project'>) => {
    const { sessionId, project: last } = session
    const text = new TextEncoder().encode(json)
    const hash = await hashOf(text)
    if (hash === last?.hash) return
    const value: unknown = JSON.parse(json)
    if (last && !switched) {
      const patch = JSON.stringify(changeListOf(last.value, value))
      session.project = { value, hash }
      notify({ type: 'patch', sessionId, from: last.hash, to: hash, patch })
      return
    }
    if (!(await addSnapshot(session, hash, text))) return
    session.project = { value, hash }
    notify({ type: 'version', sessionId, hash })
  }

  /** The page may have taken the first of these pieces on itself. */
  const cut = (session: TraceSession, { type, firstUnclaimedSeq }: Message<'flush' | 'end'>) => {
    const isClaimed = session.open.some(({ seq }) => seq < firstUnclaimedSeq)
    const piece = sealSession(session, isClaimed ? [firstUnclaimedSeq] : [])
    if (isClaimed) session.claims.set(piece, 'awaited')
    if (type === 'end') session.isLive = false
    wake()
  }

  const addContext = async (session: TraceSession, { context }: Message<'context'>) => {
    session.record = { ...session.record, context }
    await files.writeRecord(session)
    wake()
  }

  const resume = async ({ ends }: Message<'resume'>): Promise<void> => {
    if (hasResumed) return
    hasResumed = true
    await shelf.resumeAll(ends, (sessionId, error) => note(sessionId, String(error)))
    wake()
  }

  return async (message: SessionTraceMessage): Promise<void> => {
    if (message.type === 'start') return start(message)
    if (message.type === 'resume') return resume(message)
    if (message.type === 'auth') return
    const session = shelf.get(message.sessionId)
    if (!session) return
    if (message.type === 'claimed') {
      session.claims.set(message.n, message.stored ? 'stored' : 'not stored')
      wake()
      return
    }
    if (!session.isLive) return
    switch (message.type) {
      case 'chunk':
        if (session.isFull && !message.marker) return
        return orFull(session, () => addChunk(session, message))
      case 'project':
        if (session.isFull) return
        return orFull(session, () => noteProject(session, message))
      case 'context':
        return addContext(session, message)
      case 'seal':
        sealSession(session)
        wake()
        return
      default:
        cut(session, message)
    }
  }
}
