import { encodeChunkBatch } from '../chunk-batch.ts'
import type {
  SessionTraceNotice,
  SignedPiece,
  SignedUpload,
  TraceCredentials,
} from '../messages.ts'
import { gzipOf } from './compression.ts'
import type { SessionShelf } from './session-shelf.ts'
import type { ChunkFrame, Frame, SnapshotFrame } from './trace-queue.ts'
import { nextSegment } from './trace-session.ts'
import type { Segment, TraceSession } from './trace-session.ts'

export type UploadOptions = {
  shelf: SessionShelf
  auth: (refresh: boolean) => Promise<TraceCredentials | undefined>
  notify: (notice: SessionTraceNotice) => void
  now: () => number
  /** From 0 up to 1. */
  random: () => number
  send: typeof fetch
}

type SignedSnapshot = Omit<SignedUpload, 'n'> & { projectHash: string }
type UploadUrls = { expiresAt: string; pieces: SignedUpload[]; snapshots: SignedSnapshot[] }

/** An address is not used when it would expire on the way. */
export const EXPIRY_MARGIN_MS = 60_000
const FIRST_RETRY_MS = 1_000
const LONGEST_RETRY_MS = 300_000
/** With these the endpoint says that it will never take the session. */
const REFUSING_STATUSES = [400, 403, 404, 413]
const ALREADY_STORED = 412

const isSnapshot = (frame: Frame): frame is SnapshotFrame => frame.type === 'snapshot'

/** The pieces that a live session will come to next; its page may have to upload them itself. */
export const comingPiecesOf = ({ isLive, sealedPieces }: TraceSession): number[] =>
  isLive ? [sealedPieces, sealedPieces + 1] : []

/** Brings a session's next segment to the service. */
export const createSessionUploads = (options: UploadOptions) => {
  const { shelf, auth, notify, now, random, send } = options
  let needsRefresh = false

  const backOff = (session: TraceSession): void => {
    session.failures += 1
    const delay = Math.min(LONGEST_RETRY_MS, FIRST_RETRY_MS * 2 ** (session.failures - 1))
    session.retryAt = now() + delay * (0.8 + 0.4 * random())
  }

  const validUrl = ({ signed }: TraceSession, piece: number): SignedPiece | undefined => {
    const found = signed.get(piece)
    return found && found.expiresAt - now() > EXPIRY_MARGIN_MS ? found : undefined
  }

  const drop = async (session: TraceSession, status: number): Promise<void> => {
    const message = `session ${session.sessionId}: upload-urls answered ${status}; its queue is dropped`
    notify({ type: 'note', message })
    await shelf.remove(session)
  }

  const requestUrls = async (
    session: TraceSession,
    credentials: TraceCredentials,
    wanted: { pieces: number[]; snapshots: string[] },
  ): Promise<UploadUrls | undefined> => {
    const { context, ...record } = session.record
    const body = { ...record, ...(!session.isRecorded && { context }), ...wanted }
    const url = `${credentials.base}/${encodeURIComponent(session.sessionId)}/upload-urls`
    const headers = {
      Authorization: credentials.authorization,
      'Content-Type': 'application/json',
    }
    try {
      const answer = await send(url, { method: 'POST', headers, body: JSON.stringify(body) })
      if (answer.ok) return (await answer.json()) as UploadUrls
      if (REFUSING_STATUSES.includes(answer.status)) {
        await drop(session, answer.status)
        return undefined
      }
      needsRefresh = answer.status === 401
    } catch {
      // Without an answer the session waits like after any other failure.
    }
    backOff(session)
    return undefined
  }

  /** Undefined when the session has to wait or is gone. */
  const signUploads = async (
    session: TraceSession,
    piece: number | undefined,
    snapshots: readonly SnapshotFrame[],
  ): Promise<UploadUrls | undefined> => {
    const refresh = needsRefresh
    needsRefresh = false
    const credentials = await auth(refresh)
    if (!credentials) {
      backOff(session)
      return undefined
    }
    if (credentials.userId !== session.userId) {
      shelf.setAside(session)
      return undefined
    }
    const pieces = [...(piece === undefined ? [] : [piece]), ...comingPiecesOf(session)].filter(
      (n) => !validUrl(session, n),
    )
    const hashes = snapshots.map(({ hash }) => hash)
    const urls = await requestUrls(session, credentials, { pieces, snapshots: hashes })
    if (!urls) return undefined
    session.isRecorded = true
    const expiresAt = Date.parse(urls.expiresAt)
    for (const { n, url, headers } of urls.pieces) {
      session.signed.set(n, { n, upload: { n, url, headers }, expiresAt })
    }
    const coming = comingPiecesOf(session).flatMap((n) => validUrl(session, n) ?? [])
    if (session.isLive) notify({ type: 'next', sessionId: session.sessionId, pieces: coming })
    // An answer without what was asked for would be asked for again at once, and for ever.
    const isComplete = pieces.every((n) => validUrl(session, n))
    if (isComplete) return urls
    backOff(session)
    return undefined
  }

  const put = async (
    session: TraceSession,
    upload: Omit<SignedUpload, 'n'>,
    body: Uint8Array<ArrayBuffer>,
  ): Promise<boolean> => {
    const { url, headers } = upload
    const status = await send(url, { method: 'PUT', headers, body }).then(
      (answer) => answer.status,
      () => 0,
    )
    if ((status >= 200 && status < 300) || status === ALREADY_STORED) return true
    for (const [n, signed] of session.signed) {
      if (signed.upload === upload) session.signed.delete(n)
    }
    // An address that was refused may only have been too old: a fresh one is tried at once.
    if ((status === 400 || status === 403) && session.failures === 0) session.failures = 1
    else backOff(session)
    return false
  }

  const putSnapshots = async (
    session: TraceSession,
    snapshots: readonly SnapshotFrame[],
    urls: UploadUrls,
  ): Promise<boolean> => {
    for (const snapshot of snapshots) {
      const upload = urls.snapshots.find(({ projectHash }) => projectHash === snapshot.hash)
      if (!upload) {
        backOff(session)
        return false
      }
      if (!(await put(session, upload, session.queue.snapshotIn(snapshot)))) return false
      session.storedAhead.add(snapshot.hash)
      session.unsentAhead = session.unsentAhead.filter(({ hash }) => hash !== snapshot.hash)
    }
    return true
  }

  const putPiece = async (
    session: TraceSession,
    piece: number,
    frames: readonly ChunkFrame[],
  ): Promise<boolean> => {
    const chunks = frames.map((frame) => ({ seq: frame.seq, chunk: session.queue.chunkIn(frame) }))
    const { upload } = session.signed.get(piece)!
    return put(session, upload, await gzipOf(encodeChunkBatch(chunks)))
  }

  const finish = (session: TraceSession, { frames, chunks, end }: Segment): void => {
    const { queue, claims, signed, storedAhead } = session
    const piece = queue.sentPieces
    if (chunks.length > 0) claims.delete(piece)
    for (const { hash } of frames.filter(isSnapshot)) storedAhead.delete(hash)
    queue.markSent(end, chunks.length > 0 ? piece + 1 : piece)
    for (const n of signed.keys()) if (n < queue.sentPieces) signed.delete(n)
    session.failures = 0
  }

  const uploadNext = async (session: TraceSession): Promise<void> => {
    const segment = nextSegment(session)
    const piece = session.queue.sentPieces
    const hasChunks = segment !== undefined && segment.chunks.length > 0
    const claim = hasChunks ? session.claims.get(piece) : undefined
    if (claim === 'awaited') return
    const needsUpload = hasChunks && claim !== 'stored'
    const snapshots = [
      ...(segment?.frames ?? []).filter(isSnapshot),
      ...session.unsentAhead,
    ].filter(({ hash }) => !session.storedAhead.has(hash))

    if (!segment || snapshots.length > 0 || (needsUpload && !validUrl(session, piece))) {
      const urls = await signUploads(session, needsUpload ? piece : undefined, snapshots)
      if (!urls || !(await putSnapshots(session, snapshots, urls))) return
    }
    if (!segment) {
      session.failures = 0
      return
    }
    if (needsUpload && !(await putPiece(session, piece, segment.chunks))) return
    finish(session, segment)
  }

  return { uploadNext, backOff, validUrl }
}
