import type { VideoAsset } from '../../containers/index.ts'
import { videoTrace } from '../../decoder-reports/index.ts'
import { getDeviceBudgets } from '../../device/index.ts'
import { copyBytes } from '../state/frame-copies.ts'
import { videoFrameStores } from '../state/frame-store.ts'
import type { HeldFrame, VideoFrameStore } from '../state/frame-store.ts'
import { NEEDED_NOW, NOT_NEEDED } from '../state/needs.ts'

/** What is wanted of the page's one budget for decoded frames, counted by how much it is needed. */

const BYTES_PER_DECODED_PIXEL = 1.5
const MOST_LOST_FRAMES = 256

export const frameBudget = (): number => getDeviceBudgets().gpu.videoFrames

/** What a decoder keeps inside: the frames that it holds back, and the one that it works on. */
export const decoderMemoryBytes = ({ video }: VideoAsset): number => {
  const { codedWidth = video.width, codedHeight = video.height } = video.decoderConfig
  const frames = (video.decoderHold + 1) * (video.planes.kind === 'alpha' ? 2 : 1)
  return frames * codedWidth * codedHeight * BYTES_PER_DECODED_PIXEL
}

const isUsedInPass = (store: VideoFrameStore, frame: HeldFrame): boolean =>
  frame.usedPass > 0 && frame.usedPass === store.passes

export const copyNeed = (store: VideoFrameStore, frameKey: string, copyKey: string): number => {
  const held = store.held.get(frameKey)
  if (held && isUsedInPass(store, held) && held.copies.has(copyKey)) return NEEDED_NOW
  if (store.failed.has(frameKey)) return NOT_NEEDED
  return store.wanted.get(frameKey)?.copies.get(copyKey)?.need ?? NOT_NEEDED
}

type NeededBytes = { need: number; bytes: number }
type ByteTotals = {
  /** In rising order, with all bytes up to each. */
  needs: number[]
  totals: number[]
  /** Changes since. */
  moves: NeededBytes[]
}

/** Counting again is cheaper than adding up a longer list at every question. */
const MOST_MOVES = 256

let cached: ByteTotals | undefined

function* bytesOfStore(store: VideoFrameStore): Generator<NeededBytes> {
  for (const { key, copies } of store.wanted.values()) {
    for (const [copyKey, { copy }] of copies) {
      yield { need: copyNeed(store, key, copyKey), bytes: copyBytes(copy) }
    }
  }
  for (const frame of store.held.values()) {
    if (!isUsedInPass(store, frame)) continue
    const wanted = store.wanted.get(frame.key)?.copies
    for (const [copyKey, texture] of frame.copies) {
      if (!wanted?.has(copyKey)) yield { need: NEEDED_NOW, bytes: copyBytes(texture) }
    }
  }
  for (const { need, asset } of store.sessions) yield { need, bytes: decoderMemoryBytes(asset) }
}

const countBytes = (): ByteTotals => {
  const items: NeededBytes[] = []
  for (const store of videoFrameStores) {
    for (const item of bytesOfStore(store)) if (item.need < NOT_NEEDED) items.push(item)
  }
  items.sort((a, b) => a.need - b.need)
  let total = 0
  const totals = items.map(({ bytes }) => (total += bytes))
  return { needs: items.map(({ need }) => need), totals, moves: [] }
}

/** To be called whenever wants, failures or sessions change wholesale. */
export const forgetByteTotals = (): void => {
  cached = undefined
}

export const moveNeededBytes = (bytes: number, from: number, to: number): void => {
  if (!cached || from === to) return
  if (to < NOT_NEEDED) cached.moves.push({ need: to, bytes })
  if (from < NOT_NEEDED) cached.moves.push({ need: from, bytes: -bytes })
  if (cached.moves.length > MOST_MOVES) forgetByteTotals()
}

/** The bytes wanted at this need or more urgently. */
export const bytesAtNeed = (need: number): number => {
  cached ??= countBytes()
  const { needs, totals, moves } = cached
  let low = 0
  let high = needs.length
  while (low < high) {
    const middle = Math.floor((low + high) / 2)
    if (needs[middle]! <= need) low = middle + 1
    else high = middle
  }
  let bytes = low === 0 ? 0 : totals[low - 1]!
  for (const move of moves) if (move.need <= need) bytes += move.bytes
  return bytes
}

export const markBudgetLost = ({ budgetLost }: VideoFrameStore, frameKey: string): void => {
  budgetLost.delete(frameKey)
  budgetLost.add(frameKey)
  if (budgetLost.size <= MOST_LOST_FRAMES) return
  const [oldest] = budgetLost
  budgetLost.delete(oldest!)
}

let isMinimumReported = false

/** Tells once that even the frames needed now are more than the budget, until it holds again. */
export const reportFrameBudgetMinimum = (requiredBytes: number, sources = 1): void => {
  if (isMinimumReported) return
  isMinimumReported = true
  const budgets = getDeviceBudgets()
  videoTrace.FRAME_BUDGET_MINIMUM({
    requiredBytes,
    budgetBytes: budgets.gpu.videoFrames,
    sources,
    deviceClass: budgets.device.gpuClass,
  })
}

export const allowBudgetMinimumReport = (): void => {
  isMinimumReported = false
}

/** All bytes in use: held copies, and the decoders of all sessions. */
export const frameBytesInUse = (): number => {
  let bytes = 0
  for (const { heldBytes, sessions } of videoFrameStores) {
    bytes += heldBytes
    for (const { asset } of sessions) bytes += decoderMemoryBytes(asset)
  }
  return bytes
}
