/*
 * Decides whether a held frame already has the copies that somebody wants, and takes newly made
 * copies into the store. Copies come from a decoder or from a full-size copy that is held already.
 * Storing them keeps the byte totals in line and then answers whoever waits for the frame. The
 * planner uses the checks to tell which wants still need a decoder, and how urgently.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import { frameTicks } from '../../containers/index.ts'
import type { VideoAsset } from '../../containers/index.ts'
import { videoTrace } from '../../decoder-reports/index.ts'
import { copyBytes, frameCopyKey, fullSizeKeyOf } from '../state/frame-copies.ts'
import type { FrameCopy, FrameTexture } from '../state/frame-copies.ts'
import { nextUse } from '../state/frame-store.ts'
import type { FrameWant, HeldFrame, VideoFrameStore, WaitOutcome } from '../state/frame-store.ts'
import { NEEDED_NOW, NOT_NEEDED } from '../state/needs.ts'
import { frameAt, frameKeyOf } from '../state/positions.ts'
import {
  forgetByteTotals,
  frameBudget,
  markBudgetLost,
  reportFrameBudgetMinimum,
} from './frame-bytes.ts'
import { makeFrameRoom } from './frame-room.ts'

/**
 * With no copy keys this is true for any held frame, so a want without copies is met even by a
 * frame that holds none.
 */
export const holdsCopies = (
  frame: HeldFrame | undefined,
  copyKeys: Iterable<string>,
): frame is HeldFrame => {
  if (!frame) return false
  for (const key of copyKeys) if (!frame.copies.has(key)) return false
  return true
}

export const needsDecoding = ({ held }: VideoFrameStore, { key, copies }: FrameWant): boolean =>
  !holdsCopies(held.get(key), copies.keys())

/**
 * How urgently a want needs a decoder. The copy that it needs most may be held already, and what is
 * missing may not fit the budget: that must not start a decoder again and again.
 */
export const decodingNeed = (
  { held }: VideoFrameStore,
  { key, copies, need }: FrameWant,
): number => {
  const frame = held.get(key)
  if (!frame) return need
  // Only missing copies count: with a small copy held at need 0 and a full-size one missing at
  // need 2, the result is 2. With nothing missing it stays NOT_NEEDED.
  let least = NOT_NEEDED
  for (const [copyKey, wanted] of copies) {
    if (!frame.copies.has(copyKey)) least = Math.min(least, wanted.need)
  }
  return least
}

export const answerWaiters = (
  { waiters }: VideoFrameStore,
  frameKey: string,
  outcome: WaitOutcome,
): void => {
  for (const waiter of waiters.get(frameKey) ?? []) {
    // A frame that still lacks a copy of this waiter leaves it waiting for a later call; an
    // outcome without a frame settles everyone.
    if (outcome.frame && !holdsCopies(outcome.frame, waiter.want.copies.keys())) continue
    waiter.settle(outcome)
  }
}

const heldFrameFor = (store: VideoFrameStore, asset: VideoAsset, position: number): HeldFrame => {
  const key = frameKeyOf(asset, position)
  const frameNumber = frameAt(asset, position)
  const frame = store.held.get(key) ?? {
    key,
    assetId: asset.assetId,
    frameNumber,
    timestampSeconds: frameTicks(asset, frameNumber) / TICKS_PER_SECOND,
    copies: new Map(),
    bytes: 0,
    usedPass: 0,
    usedAt: 0,
  }
  store.held.set(key, frame)
  return frame
}

export type MadeCopies = {
  copies: readonly FrameCopy[]
  textures: readonly FrameTexture[]
  /** The decoder's id, or "held". */
  from: string
  startedAt: number
}

export const storeFrameCopies = (
  store: VideoFrameStore,
  asset: VideoAsset,
  position: number,
  { copies, textures, from, startedAt }: MadeCopies,
): void => {
  const frame = heldFrameFor(store, asset, position)
  const { key } = frame
  let bytes = 0
  copies.forEach((copy, index) => {
    const copyKey = frameCopyKey(copy)
    const texture = textures[index]!
    // The old texture under this key is closed before it is replaced. Only a key that is new adds
    // bytes, so the has check must come before the set.
    frame.copies.get(copyKey)?.close()
    if (!frame.copies.has(copyKey)) bytes += copyBytes(texture)
    frame.copies.set(copyKey, texture)
  })
  frame.bytes += bytes
  store.heldBytes += bytes
  frame.usedAt = nextUse()
  store.budgetLost.delete(key)
  if (store.failed.delete(key)) forgetByteTotals()
  store.retried.delete(key)
  store.stats.copiesMade += copies.length
  if (copies.length > 0) {
    videoTrace.COPY_MADE({
      from,
      assetId: asset.assetId,
      frameNumber: position,
      copies: copies.length,
      bytes,
      conversionMs: performance.now() - startedAt,
    })
  }
  if (frame.copies.size === 0) store.bareFrames.add(key)
  answerWaiters(store, key, { frame })
}

/** Makes the missing sizes of a frame that is held at its full size. */
export const copyFromHeldFrame = (
  store: VideoFrameStore,
  frame: HeldFrame,
  asset: VideoAsset,
  position: number,
  copies: readonly FrameCopy[],
  need: number,
): void => {
  const full = frame.copies.get(fullSizeKeyOf(asset))
  const missing = copies.filter((copy) => !frame.copies.has(frameCopyKey(copy)))
  if (!full || missing.length === 0) return
  // The full-size copy is passed along because it is still read below, after room has been made.
  const inUse = makeFrameRoom(
    missing.reduce((sum, copy) => sum + copyBytes(copy), 0),
    need,
    full,
  )
  if (inUse > frameBudget()) {
    // Copies for later are given up when they do not fit; what is needed now is made above the
    // budget, and that is reported.
    if (need > NEEDED_NOW) {
      markBudgetLost(store, frame.key)
      return
    }
    reportFrameBudgetMinimum(inUse)
  }
  const startedAt = performance.now()
  const textures = store.copyFrame({ copy: full }, missing)
  storeFrameCopies(store, asset, position, { copies: missing, textures, from: 'held', startedAt })
}
