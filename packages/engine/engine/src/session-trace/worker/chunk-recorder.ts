/*
 * Appends each chunk to the session's queue, notes it as part of what is not sealed yet, and
 * announces finished groups of such chunks to the page as gzip. Groups are worked out anew from
 * all open sizes on each call, and `announcedGroups` tells which of them the page already has.
 */
import { encodeChunkBatch, groupChunksBySize } from '../chunk-batch.ts'
import type { TraceMessageOf, SessionTraceNotice } from '../messages.ts'
import { gzipOf } from './compression.ts'
import type { TraceBudget } from './trace-budget.ts'
import { numbersAsBytes } from './trace-frames.ts'
import type { TraceSession } from './trace-session.ts'

type Notify = (notice: SessionTraceNotice) => void

/** Hands the page what it could send itself while it goes away. The last group may still grow. */
const announceGroups = async (session: TraceSession, notify: Notify): Promise<void> => {
  const { sessionId, open, sealedPieces, announcedGroups } = session
  const groups = groupChunksBySize(open.map(({ size }) => size)).slice(0, -1)
  for (const [index, group] of groups.entries()) {
    if (index < announcedGroups) continue
    // `unannounced` starts right after the last announced group, so the group's chunks are at its
    // front. Both it and the count change before the compression is awaited.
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

/** Puts the chunks of a trace into its session's queue. */
export const createChunkRecorder =
  (budget: TraceBudget, notify: Notify) =>
  async (session: TraceSession, { seq, chunk, marker }: TraceMessageOf<'chunk'>): Promise<void> => {
    const payload = [numbersAsBytes([seq]), chunk]
    // Markers are queued even when the budget has no room; another chunk is dropped then and the
    // session filled.
    if (!marker && !budget.hasRoomFor(chunk.length + 4)) {
      budget.fill(session)
      return
    }
    session.queue.append('chunk', ...payload)
    session.open.push({ seq, size: chunk.length })
    session.unannounced.push({ seq, chunk })
    await announceGroups(session, notify)
  }
