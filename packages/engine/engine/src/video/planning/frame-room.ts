import { closeDecoderSession } from '../decoding/close-session.ts'
import { copyBytes } from '../state/frame-copies.ts'
import type { FrameTexture } from '../state/frame-copies.ts'
import { videoFrameStores } from '../state/frame-store.ts'
import type { DecoderSession, HeldFrame, VideoFrameStore } from '../state/frame-store.ts'
import { NOT_NEEDED } from '../state/needs.ts'
import { videoTrace } from '../video-trace.ts'
import {
  copyNeed,
  decoderMemoryBytes,
  frameBudget,
  frameBytesInUse,
  markBudgetLost,
} from './frame-bytes.ts'

/** What stays although it is needed less: what the room is made for, or made from. */
type Spared = DecoderSession | FrameTexture | undefined

type Evictable = { need: number; usedAt: number; bytes: number; evict: () => void }

const evictCopy = (
  store: VideoFrameStore,
  frame: HeldFrame,
  copyKey: string,
  need: number,
): void => {
  const texture = frame.copies.get(copyKey)!
  const bytes = copyBytes(texture)
  texture.close()
  frame.copies.delete(copyKey)
  frame.bytes -= bytes
  if (frame.copies.size === 0) store.held.delete(frame.key)
  store.stats.evictions += 1
  if (need < NOT_NEEDED) markBudgetLost(store, frame.key)
  const { assetId, frameNumber } = frame
  videoTrace.STORE_EVICT({ assetId, frameNumber, bytes, evictions: store.stats.evictions })
}

function* evictableCopies(
  store: VideoFrameStore,
  limit: number,
  spared: Spared,
): Generator<Evictable> {
  for (const frame of store.held.values()) {
    for (const [copyKey, texture] of frame.copies) {
      if (texture === spared) continue
      const need = copyNeed(store, frame.key, copyKey)
      const isLessNeeded = limit < NOT_NEEDED ? need > limit : need === NOT_NEEDED
      if (!isLessNeeded) continue
      yield {
        need,
        usedAt: frame.usedAt,
        bytes: copyBytes(texture),
        evict: () => evictCopy(store, frame, copyKey, need),
      }
    }
  }
}

function* evictableSessions(
  { sessions }: VideoFrameStore,
  limit: number,
  spared: Spared,
): Generator<Evictable> {
  for (const session of sessions) {
    if (session === spared || session.need <= limit) continue
    yield {
      need: session.need,
      usedAt: session.usedAt,
      bytes: decoderMemoryBytes(session.asset),
      evict: () => closeDecoderSession(session, 'evicted'),
    }
  }
}

const evictablesAbove = (limit: number, spared: Spared): Evictable[] => {
  const found: Evictable[] = []
  for (const store of videoFrameStores) {
    found.push(...evictableCopies(store, limit, spared))
    if (limit < NOT_NEEDED) found.push(...evictableSessions(store, limit, spared))
  }
  return found.sort((a, b) => (a.need === b.need ? a.usedAt - b.usedAt : a.need > b.need ? -1 : 1))
}

/**
 * Drops what is needed less than the limit until the extra bytes fit. Gives the bytes that will be
 * in use: still more than the budget when nothing less needed was left.
 */
export const makeFrameRoom = (extraBytes: number, needLimit: number, spared?: Spared): number => {
  const budget = frameBudget()
  let inUse = extraBytes + frameBytesInUse()
  if (inUse <= budget) return inUse
  for (const { bytes, evict } of evictablesAbove(needLimit, spared)) {
    if (inUse <= budget) break
    evict()
    inUse -= bytes
  }
  return inUse
}
