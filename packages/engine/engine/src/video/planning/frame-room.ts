import { videoTrace } from '../../decoder-reports/index.ts'
import { closeDecoderSession } from '../decoding/close-session.ts'
import { copyBytes } from '../state/frame-copies.ts'
import type { FrameTexture } from '../state/frame-copies.ts'
import { allDecoderSessions, videoFrameStores } from '../state/frame-store.ts'
import type { DecoderSession, HeldFrame, VideoFrameStore } from '../state/frame-store.ts'
import { NOT_NEEDED } from '../state/needs.ts'
import {
  copyNeed,
  decoderMemoryBytes,
  frameBudget,
  frameBytesInUse,
  markBudgetLost,
} from './frame-bytes.ts'

/** What stays although it is needed less: what the room is made for, or made from. */
type Spared = DecoderSession | FrameTexture | undefined

type HeldCopy = { store: VideoFrameStore; frame: HeldFrame; copyKey: string }

/** Something that may go, and how much it is needed. */
type Evictable = { need: number; usedAt: number; copy?: HeldCopy; session?: DecoderSession }

/** What is needed least goes first; among equals, what was used longest ago. */
const goesBefore = (need: number, usedAt: number, other: Evictable | undefined): boolean =>
  !other || need > other.need || (need === other.need && usedAt < other.usedAt)

const isNeededLess = (need: number, limit: number): boolean =>
  limit < NOT_NEEDED ? need > limit : need === NOT_NEEDED

const leastNeededCopy = (limit: number, spared: Spared): Evictable | undefined => {
  let least: Evictable | undefined
  for (const store of videoFrameStores) {
    for (const frame of store.held.values()) {
      const { usedAt } = frame
      if (!goesBefore(NOT_NEEDED, usedAt, least)) continue
      for (const [copyKey, texture] of frame.copies) {
        const need = copyNeed(store, frame.key, copyKey)
        if (texture === spared || !isNeededLess(need, limit)) continue
        if (goesBefore(need, usedAt, least))
          least = { need, usedAt, copy: { store, frame, copyKey } }
      }
    }
  }
  return least
}

const leastNeeded = (limit: number, spared: Spared): Evictable | undefined => {
  let least = leastNeededCopy(limit, spared)
  // Decoders without work stay for as long as only unneeded copies have to go.
  if (limit === NOT_NEEDED) return least
  for (const session of allDecoderSessions()) {
    const { need, usedAt } = session
    if (session === spared || need <= limit || !goesBefore(need, usedAt, least)) continue
    least = { need, usedAt, session }
  }
  return least
}

const evictCopy = ({ store, frame, copyKey }: HeldCopy, need: number): number => {
  const texture = frame.copies.get(copyKey)!
  const bytes = copyBytes(texture)
  texture.close()
  frame.copies.delete(copyKey)
  frame.bytes -= bytes
  store.heldBytes -= bytes
  if (frame.copies.size === 0) store.held.delete(frame.key)
  store.stats.evictions += 1
  if (need < NOT_NEEDED) markBudgetLost(store, frame.key)
  const { assetId, frameNumber } = frame
  videoTrace.STORE_EVICT({ assetId, frameNumber, bytes, evictions: store.stats.evictions })
  return bytes
}

/** Gives the bytes that are free now. */
const evict = ({ copy, session, need }: Evictable): number => {
  if (copy) return evictCopy(copy, need)
  closeDecoderSession(session!, 'evicted')
  return decoderMemoryBytes(session!.asset)
}

/**
 * Drops what is needed less than the limit until the extra bytes fit. Gives the bytes that will be
 * in use: still more than the budget when nothing less needed was left.
 */
export const makeFrameRoom = (extraBytes: number, needLimit: number, spared?: Spared): number => {
  const budget = frameBudget()
  let inUse = extraBytes + frameBytesInUse()
  while (inUse > budget) {
    const least = leastNeeded(needLimit, spared)
    if (!least) break
    inUse -= evict(least)
  }
  return inUse
}

/** For a playhead that never turns back: what it has passed only keeps memory from what comes. */
export const dropUnneededFrames = (store: VideoFrameStore): void => {
  for (const frame of store.held.values()) {
    for (const copyKey of frame.copies.keys()) {
      if (copyNeed(store, frame.key, copyKey) < NOT_NEEDED) continue
      evictCopy({ store, frame, copyKey }, NOT_NEEDED)
    }
  }
}
