import type { NumberedChunk } from '../chunk-batch.ts'
import type { SessionRecord, SignedPiece } from '../messages.ts'
import { numbersAsBytes } from './trace-frames.ts'
import type { ChunkFrame, Frame, SnapshotFrame } from './trace-frames.ts'
import { HEADER_BYTES } from './trace-queue.ts'
import type { TraceQueue } from './trace-queue.ts'

export type StoredSession = { sessionId: string; userId: string; record: SessionRecord }

/** The page uploads the piece itself: it has yet to say how that ended, or did. */
export type Claim = 'awaited' | 'stored' | 'not stored'

export type TraceSession = StoredSession & {
  queue: TraceQueue
  /** The page still feeds it. */
  isLive: boolean
  /** Over the budget: only what ends the session is taken. */
  isFull: boolean
  /** Where the last seal ends. */
  sealedEnd: number
  sealedPieces: number
  /** Numbers and sizes of the chunks since the last seal. */
  open: { seq: number; size: number }[]
  /** Those of them that were not yet announced as ready. */
  unannounced: NumberedChunk[]
  announcedGroups: number
  claims: Map<number, Claim>
  signed: Map<number, SignedPiece>
  /** Hashes of the projects that were queued. */
  snapshots: Set<string>
  /** Those since the last seal that are not uploaded; they need not wait for it. */
  unsentAhead: SnapshotFrame[]
  storedAhead: Set<string>
  project?: { value: unknown; hash: string }
  /** The endpoint knows the record. */
  isRecorded: boolean
  failures: number
  retryAt: number
}

export const createTraceSession = (
  stored: StoredSession,
  queue: TraceQueue,
  isLive: boolean,
): TraceSession => ({
  ...stored,
  queue,
  isLive,
  isFull: !isLive,
  sealedEnd: queue.sent,
  sealedPieces: queue.sentPieces,
  open: [],
  unannounced: [],
  announcedGroups: 0,
  claims: new Map(),
  signed: new Map(),
  snapshots: new Set(),
  unsentAhead: [],
  storedAhead: new Set(),
  isRecorded: false,
  failures: 0,
  retryAt: 0,
})

export const unsentBytesOf = ({ queue }: TraceSession): number => queue.length - queue.sent

/**
 * Ends the current piece, and begins another at each of the given chunk numbers. Gives the number
 * of the first of these pieces.
 */
export const sealSession = (session: TraceSession, ends: readonly number[] = []): number => {
  const { queue, open, sealedPieces } = session
  if (queue.length === session.sealedEnd) return sealedPieces
  if (ends.length > 0) queue.append('seal with ends', numbersAsBytes(ends))
  else queue.append('seal')
  const endsBefore = open.map(({ seq }) => ends.filter((end) => end <= seq).length)
  session.sealedPieces += new Set(endsBefore).size
  session.sealedEnd = queue.length
  session.open = []
  session.unannounced = []
  session.announcedGroups = 0
  session.unsentAhead = []
  return sealedPieces
}

/** Everything was uploaded, and the queue begins anew. */
export const emptyQueue = (session: TraceSession): void => {
  const { queue } = session
  queue.cutTo(HEADER_BYTES)
  queue.markSent(HEADER_BYTES, queue.sentPieces)
  session.sealedEnd = HEADER_BYTES
}

export type Segment = { frames: Frame[]; chunks: ChunkFrame[]; end: number }

const isChunk = (frame: Frame): frame is ChunkFrame => frame.type === 'chunk'

const segmentOf = (frames: Frame[]): Segment => ({
  frames,
  chunks: frames.filter(isChunk),
  end: frames.at(-1)!.end,
})

/** What is uploaded next: at most one piece, and nothing that is not sealed. */
export const nextSegment = ({ queue, sealedEnd }: TraceSession): Segment | undefined => {
  const frames: Frame[] = []
  for (const frame of queue.frames()) {
    if (frame.end > sealedEnd) return undefined
    frames.push(frame)
    if (frame.type !== 'seal') continue
    const [first] = frames.filter(isChunk)
    const end = first && frame.ends.filter((end) => end > first.seq).toSorted((a, b) => a - b)[0]
    if (end === undefined) return segmentOf(frames)
    const isBefore = (frame: Frame) => isChunk(frame) && frame.seq < end
    const isBeyond = frames.some((frame) => isChunk(frame) && frame.seq >= end)
    return segmentOf(isBeyond ? frames.slice(0, frames.findLastIndex(isBefore) + 1) : frames)
  }
  return undefined
}
