/*
 * Ends a decoder session once and for all: its memory leaves the count of needed bytes, its
 * runtime drops it, and its platform decoder closes if there is one.
 */
import { videoTrace } from '../../decoder-reports/index.ts'
import { decoderMemoryBytes, moveNeededBytes } from '../planning/frame-bytes.ts'
import type { DecoderSession } from '../state/frame-store.ts'
import { NOT_NEEDED } from '../state/needs.ts'

export type CloseReason = 'disposed' | 'evicted' | 'pooled' | 'reclaimed' | 'failed' | 'flushed'

export const closeDecoderSession = (session: DecoderSession, reason: CloseReason): void => {
  if (session.closed) return
  // Set first, so that a second call returns above and cannot move the bytes twice.
  session.closed = true
  const { id, asset, runtime, decoder, nextOutputFrame } = session
  moveNeededBytes(decoderMemoryBytes(asset), session.need, NOT_NEEDED)
  runtime.sessions = runtime.sessions.filter((other) => other !== session)
  if (!decoder) return
  videoTrace.DECODER({
    decoder: id,
    event: 'close',
    assetId: asset.assetId,
    frameNumber: nextOutputFrame,
    reason,
  })
  decoder.close()
}
