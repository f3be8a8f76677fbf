/*
 * Answers questions about frames from the store's maps, without changing the store. A frame is
 * found by the key of its asset and number: the want leads to the session that decodes it, and the
 * held entry shows which copies exist. describeVideoFrameStatus joins both with pending reads and
 * errors into one line of text.
 */
import type { VideoAsset } from '../../containers/index.ts'
import { describeVideoStall } from '../decoding/describe-session.ts'
import { holdsCopies } from '../planning/held-copies.ts'
import { frameCopyKey } from '../state/frame-copies.ts'
import type { FrameCopy } from '../state/frame-copies.ts'
import type { FrameWant, HeldFrame, VideoFrameStore } from '../state/frame-store.ts'
import { frameKeyOf } from '../state/positions.ts'

const wantOf = (
  store: VideoFrameStore,
  asset: VideoAsset,
  frame: number,
): FrameWant | undefined => {
  const key = frameKeyOf(asset, frame)
  return store.wanted.get(key) ?? store.requested.get(key)
}

/** A still for while the exact frame is being decoded. */
export const nearestHeldFrame = (
  store: VideoFrameStore,
  request: { asset: VideoAsset; frameNumber: number; copies: readonly FrameCopy[] },
): HeldFrame | undefined => {
  const { asset, frameNumber, copies } = request
  const copyKeys = copies.map(frameCopyKey)
  let nearest: HeldFrame | undefined
  let least = Infinity
  for (const frame of store.held.values()) {
    const distance = Math.abs(frame.frameNumber - frameNumber)
    // The store may hold frames of several assets, so the key is built again from the frame's own
    // number to tell whose it is.
    const isOfAsset = frame.key === frameKeyOf(asset, frame.frameNumber)
    // On equal distance the frame met first stays: for frame 10 with 7, 12 and 8 held in that
    // order, the answer is 12.
    if (!isOfAsset || distance >= least || !holdsCopies(frame, copyKeys)) continue
    least = distance
    nearest = frame
  }
  return nearest
}

/**
 * markBudgetLost keeps at most 256 keys, so older losses drop out of this count.
 */
export const countBudgetLostFrames = (
  { budgetLost }: VideoFrameStore,
  asset: VideoAsset,
  frames: readonly number[],
): number => frames.filter((frame) => budgetLost.has(frameKeyOf(asset, frame))).length

/** When the platform decoder that works on this frame last took or gave something. */
export const decoderActiveAt = (
  store: VideoFrameStore,
  asset: VideoAsset,
  frame: number,
): number | undefined => {
  const session = wantOf(store, asset, frame)?.session
  // An empty queue gives undefined, so the time of an idle decoder is not taken for a sign of
  // work.
  const isWorking = session && !session.closed && (session.decoder?.decodeQueueSize ?? 0) > 0
  return isWorking ? session.activeAt : undefined
}

const heldTextOf = (
  store: VideoFrameStore,
  want: FrameWant | undefined,
  frameKey: string,
): string => {
  const held = store.held.get(frameKey)
  // Without a want there are no copies to miss, so any held entry reads as held.
  const wantedKeys = [...(want?.copies.keys() ?? [])]
  if (!held) return 'missing'
  const missing = wantedKeys.filter((key) => !held.copies.has(key)).length
  if (missing === 0) return 'held'
  return `missing ${missing} ${missing === 1 ? 'copy' : 'copies'}`
}

/** How things stand with a frame, for messages. */
export const describeVideoFrameStatus = (
  store: VideoFrameStore,
  asset: VideoAsset,
  frame: number,
): string => {
  const key = frameKeyOf(asset, frame)
  const want = wantOf(store, asset, frame)
  const session = want?.session?.closed ? undefined : want?.session
  const { length } = asset.video.frames
  const decoder = session ? `decoder ${session.id}: ${describeVideoStall(session)}` : 'no decoder'
  const { pendingRequests } = store.reads
  const reads = pendingRequests > 0 ? `, ${pendingRequests} reads pending` : ''
  // The frame's own failure goes before a read error of its session.
  const failure = store.failed.get(key) ?? session?.readError
  const error = failure ? `, error ${failure.code}: ${failure.message}` : ''
  const state = heldTextOf(store, want, key)
  return `video ${asset.assetId}: frame ${frame} of ${length} ${state}; ${decoder}${reads}${error}`
}
