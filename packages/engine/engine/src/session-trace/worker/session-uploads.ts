/*
 * Takes one session a step further: it reads the next sealed segment, has addresses signed where
 * they are lacking, puts the snapshots, then the piece, and only then moves the queue's sent mark.
 * Any earlier return leaves that mark in place, so the next call meets the same segment again.
 * What was achieved in between is kept in the session's storedAhead and signed, which spares a
 * repeat of finished snapshot uploads.
 */
import { encodeChunkBatch } from '../chunk-batch.ts'
import type { SignedUpload } from '../messages.ts'
import type { BackOff } from './back-off.ts'
import { gzipOf } from './compression.ts'
import type { ChunkFrame, Frame, SnapshotFrame } from './trace-frames.ts'
import { nextSegment } from './trace-session.ts'
import type { Segment, TraceSession } from './trace-session.ts'
import type { UploadSigning, UploadUrls } from './upload-signing.ts'

export type UploadOptions = { signing: UploadSigning; backOff: BackOff; send: typeof fetch }

const ALREADY_STORED = 412

const isSnapshot = (frame: Frame): frame is SnapshotFrame => frame.type === 'snapshot'

/**
 * Only a segment with chunks uses up a piece number. With sentPieces at 3 it moves to 4 and the
 * addresses for 3 and below are dropped; a segment of snapshots and a seal leaves it at 3.
 */
const markUploaded = (session: TraceSession, { frames, chunks, end }: Segment): void => {
  const { queue, claims, signed, storedAhead } = session
  const piece = queue.sentPieces
  if (chunks.length > 0) claims.delete(piece)
  // These frames now lie before the sent mark and are not read again, so their hashes need no
  // remembering.
  for (const { hash } of frames.filter(isSnapshot)) storedAhead.delete(hash)
  queue.markSent(end, chunks.length > 0 ? piece + 1 : piece)
  for (const n of signed.keys()) if (n < queue.sentPieces) signed.delete(n)
  session.failures = 0
}

/** Brings a session's next segment to the service. */
export const createSessionUploads = ({ signing, backOff, send }: UploadOptions) => {
  const put = async (
    session: TraceSession,
    upload: Omit<SignedUpload, 'n'>,
    body: Uint8Array<ArrayBuffer>,
  ): Promise<boolean> => {
    const { url, headers } = upload
    // A request that fails without an answer becomes status 0, which takes the same path as a
    // refusal and ends in the back-off.
    const status = await send(url, { method: 'PUT', headers, body }).then(
      (answer) => answer.status,
      () => 0,
    )
    if ((status >= 200 && status < 300) || status === ALREADY_STORED) return true
    // Found by object identity, so this drops a piece's address and makes the next attempt sign a
    // new one. Snapshot addresses are not kept in this map.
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
      if (!(await put(session, upload, session.queue.contentIn(snapshot)))) return false
      // Noted after each upload, so that a failure at a later snapshot does not send this one
      // again.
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
    const chunks = frames.map((frame) => ({
      seq: frame.seq,
      chunk: session.queue.contentIn(frame),
    }))
    // The entry exists because the caller signs first when validUrl finds none, and sign gives
    // addresses only if each piece asked for has a valid one.
    const { upload } = session.signed.get(piece)!
    return put(session, upload, await gzipOf(encodeChunkBatch(chunks)))
  }

  return async (session: TraceSession): Promise<void> => {
    const segment = nextSegment(session)
    const piece = session.queue.sentPieces
    const hasChunks = segment !== undefined && segment.chunks.length > 0
    const claim = hasChunks ? session.claims.get(piece) : undefined
    if (claim === 'awaited') return
    // A piece the page has stored is not sent again, but its snapshots still are, and the segment
    // is marked as uploaded.
    const needsUpload = hasChunks && claim !== 'stored'
    const snapshots = [
      ...(segment?.frames ?? []).filter(isSnapshot),
      ...session.unsentAhead,
    ].filter(({ hash }) => !session.storedAhead.has(hash))

    // Without a segment this still signs, which renews the addresses of a live session's coming
    // pieces and sends snapshots ahead of their seal.
    if (!segment || snapshots.length > 0 || (needsUpload && !signing.validUrl(session, piece))) {
      const hashes = snapshots.map(({ hash }) => hash)
      const urls = await signing.sign(session, needsUpload ? piece : undefined, hashes)
      if (!urls || !(await putSnapshots(session, snapshots, urls))) return
    }
    if (!segment) {
      session.failures = 0
      return
    }
    if (needsUpload && !(await putPiece(session, piece, segment.chunks))) return
    markUploaded(session, segment)
  }
}
