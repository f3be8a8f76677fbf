/*
 * Tracks the chunks already posted to the worker that no closed piece holds, and settles who
 * uploads them when the page goes away. sendChunk numbers and posts them, seal closes them as one
 * piece, and handOver closes them on a flush or end, uploading the first part from the page if it
 * can. Pieces are known by number on both sides, so pieceCount must advance with each seal or
 * hand-over that is posted.
 */
import { encodeChunkBatch, groupChunksBySize } from '../../session-trace/index.ts'
import type { SignedPiece } from '../../session-trace/index.ts'
import type { TraceChunk } from '../../trace/index.ts'
import { gzipStored } from './gzip-stored.ts'
import type { PostToWorker, SessionNotice, TracePage } from './trace-page.ts'

const KEEPALIVE_BODY_LIMIT = 65_536
const READY_SEAL_BYTES = 262_144
/**
 * The status of a failed precondition; upload counts it as success.
 */
const ALREADY_STORED = 412

type ReadyPiece = Extract<SessionNotice, { type: 'ready' }>

/** The copy is dropped once the worker has compressed the chunk. */
type OpenChunk = { seq: number; size: number; copy?: TraceChunk }

/** The chunks of a session that no piece holds yet. */
export type OpenPieces = {
  readonly page: TracePage
  readonly post: PostToWorker
  readonly sessionId: string
  readonly recordEnd: (end: number) => boolean
  nextSeq: number
  chunks: OpenChunk[]
  /** How many pieces the worker has been told to cut. */
  pieceCount: number
  readonly ready: Map<number, ReadyPiece>
  readonly signed: Map<number, SignedPiece>
}

export const sendChunk = (open: OpenPieces, chunk: TraceChunk, marker: boolean): void => {
  const seq = open.nextSeq++
  // Copied before the post below, which transfers the buffer and leaves this chunk empty. A marker
  // uses up a number but is not kept, so the page does not upload it itself.
  if (!marker) open.chunks.push({ seq, size: chunk.length, copy: chunk.slice() })
  open.post({ type: 'chunk', sessionId: open.sessionId, seq, chunk, marker }, [chunk.buffer])
}

/**
 * Signed uploads are kept, as they may belong to pieces still to come.
 */
const closePieces = (open: OpenPieces, count: number): void => {
  open.pieceCount += count
  open.chunks = []
  open.ready.clear()
}

export const seal = (open: OpenPieces): void => {
  if (open.chunks.length === 0) return
  // The end is exclusive: after chunks 0 to 4 it is 5.
  open.recordEnd(open.nextSeq)
  open.post({ type: 'seal', sessionId: open.sessionId })
  closePieces(open, 1)
}

export const takeReadyPiece = (open: OpenPieces, piece: ReadyPiece): void => {
  // The piece was closed while this notice was on its way.
  if (piece.n < open.pieceCount) return
  open.ready.set(piece.n, piece)
  for (const chunk of open.chunks) {
    if (chunk.seq >= piece.firstSeq && chunk.seq <= piece.lastSeq) chunk.copy = undefined
  }
  const held = [...open.ready.values()].reduce((sum, { gzip }) => sum + gzip.length, 0)
  // Seals early, while there is room for two more of this size: 50,000 held bytes make 150,000 and
  // stay open, but another 100,000 make 150,000 + 200,000, which is over the limit.
  if (held + 2 * piece.gzip.length > READY_SEAL_BYTES) seal(open)
}

/**
 * The worker's compressed piece serves only if it covers exactly this group. Otherwise the copies
 * must be complete, because a group with a dropped copy would be uploaded with a gap.
 */
const memberOf = (group: readonly OpenChunk[], ready: ReadyPiece | undefined) => {
  if (ready && ready.firstSeq === group[0]?.seq && ready.lastSeq === group.at(-1)?.seq) {
    return ready.gzip
  }
  const chunks = group.flatMap(({ seq, copy }) => (copy ? [{ seq, chunk: copy }] : []))
  return chunks.length === group.length ? gzipStored(encodeChunkBatch(chunks)) : undefined
}

/** As many of the open chunks as a keep-alive request can still carry. */
const keepAliveBodyOf = ({ page, chunks, ready, pieceCount }: OpenPieces) => {
  const buffer = new Uint8Array(Math.max(0, KEEPALIVE_BODY_LIMIT - page.keepAliveBytes))
  let length = 0
  let taken = 0
  for (const [index, indexes] of groupChunksBySize(chunks.map(({ size }) => size)).entries()) {
    const group = chunks.slice(taken, taken + indexes.length)
    const member = memberOf(group, ready.get(pieceCount + index))
    // Stopping at the first group that is missing or too big keeps the taken chunks an unbroken
    // run from the start, so one sequence number can mark where the worker takes over.
    if (!member || length + member.length > buffer.length) break
    buffer.set(member, length)
    length += member.length
    taken += group.length
  }
  return { body: buffer.slice(0, length), taken }
}

const upload = async (open: OpenPieces, piece: SignedPiece, body: Uint8Array<ArrayBuffer>) => {
  const { page, post, sessionId } = open
  page.keepAliveBytes += body.length
  // A request that fails counts as status 0, so the worker still hears that the piece was not
  // stored.
  const status = await page.putPiece(piece.upload, body).catch(() => 0)
  page.keepAliveBytes -= body.length
  const stored = (status >= 200 && status < 300) || status === ALREADY_STORED
  post({ type: 'claimed', sessionId, n: piece.n, stored })
}

/** The worker may die with the page, so the page uploads the newest piece itself if it can. */
export const handOver = (open: OpenPieces, type: 'flush' | 'end', mayClaim: boolean): void => {
  const { body, taken } = keepAliveBodyOf(open)
  const piece = open.signed.get(open.pieceCount)
  const unclaimed = open.chunks[taken]?.seq ?? open.nextSeq
  const isSigned = piece !== undefined && piece.expiresAt > Date.now()
  // recordEnd comes last because it writes: it must run only when the other conditions hold, and
  // if the end cannot be stored the page claims nothing.
  const isClaimed = mayClaim && taken > 0 && isSigned && open.recordEnd(unclaimed)
  // With chunks 0 to 4 and three claimed, ends 3 and 5 are recorded and two pieces closed; with
  // none claimed, only end 5 and one piece.
  const hasRest = open.chunks.length > (isClaimed ? taken : 0)
  if (hasRest) open.recordEnd(open.nextSeq)
  // Zero means nothing is claimed, which is unambiguous because a claim takes at least one chunk.
  // It is posted before the upload starts, so the worker hears of the claim before its outcome.
  open.post({ type, sessionId: open.sessionId, firstUnclaimedSeq: isClaimed ? unclaimed : 0 })
  if (isClaimed) void upload(open, piece, body)
  closePieces(open, Number(isClaimed) + Number(hasRest))
}
