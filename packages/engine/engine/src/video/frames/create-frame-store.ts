/*
 * Creates and disposes of the store that holds decoded frames, decoder sessions and byte reads,
 * and reports the memory of all living stores. A store joins `videoFrameStores` when it is made
 * and leaves it first thing on disposal, which decides whether the usage report counts its frames.
 * A change in its reads schedules a dispatch, which runs `dispatchVideoDecodes` on the same store.
 */
import { createRangeRuntime, disposeRangeRuntime } from '../../bytes/index.ts'
import { registerCacheUsage } from '../../device/index.ts'
import { closeDecoderSession } from '../decoding/close-session.ts'
import { configureVideoDecoder } from '../decoding/configure-decoder.ts'
import type { ConfigureVideoDecoder } from '../decoding/decoder-handle.ts'
import { dispatchVideoDecodes } from '../decoding/dispatch.ts'
import { decoderMemoryBytes, forgetByteTotals, frameBudget } from '../planning/frame-bytes.ts'
import type { CopyFrame } from '../state/frame-copies.ts'
import {
  allDecoderSessions,
  emptyReadAhead,
  scheduleVideoDispatch,
  videoFrameStores,
} from '../state/frame-store.ts'
import type { VideoFrameStore } from '../state/frame-store.ts'
import type { VideoDecoding } from '../state/video-decoding.ts'

// Runs once when the module loads; the callback adds up the current state each time it is called.
// Held frames and open decoders both count as entries, and both add to the bytes.
registerCacheUsage('videoFrames', 'gpu', () => {
  let bytes = 0
  let entries = 0
  for (const { held, heldBytes } of videoFrameStores) {
    bytes += heldBytes
    entries += held.size
  }
  const sizes: string[] = []
  for (const { asset, decoder } of allDecoderSessions()) {
    // A session without an open decoder adds nothing.
    if (!decoder) continue
    bytes += decoderMemoryBytes(asset)
    entries += 1
    const { codedWidth, codedHeight } = asset.video.decoderConfig
    // A handle may stand for several decoders: with 2 of them at 1920x1080 the size is listed
    // twice, though the session is one entry.
    for (let one = 0; one < decoder.decoders; one += 1) sizes.push(`${codedWidth}x${codedHeight}`)
  }
  return { bytes, budget: frameBudget(), entries, sizes: sizes.join(' ') }
})

export type FrameStoreOptions = {
  decoding: VideoDecoding
  copyFrame: CopyFrame
  configureDecoder?: ConfigureVideoDecoder
}

/** The decoded frames of one preview or export. */
export const createVideoFrameStore = ({
  decoding,
  copyFrame,
  configureDecoder = configureVideoDecoder,
}: FrameStoreOptions): VideoFrameStore => {
  // The callbacks below refer to `store` while it is still being built. That works as long as none
  // of them runs before this statement is done; a change reported from within `createRangeRuntime`
  // would throw.
  const store: VideoFrameStore = {
    decoding,
    copyFrame,
    configureDecoder,
    held: new Map(),
    heldBytes: 0,
    bareFrames: new Set(),
    wanted: new Map(),
    requested: new Map(),
    queued: new Map(),
    lookaheads: new Map(),
    registered: new Set(),
    readAhead: emptyReadAhead(),
    sessions: [],
    waiters: new Map(),
    failed: new Map(),
    retried: new Map(),
    softwareOnly: new Set(),
    leftOut: new Set(),
    budgetLost: new Set(),
    deferred: new Set(),
    reads: createRangeRuntime({ onChange: () => scheduleVideoDispatch(store) }),
    dispatch: () => dispatchVideoDecodes(store),
    isDispatchScheduled: false,
    isInPass: false,
    passes: 0,
    now: 0,
    stats: {
      creations: 0,
      copiesMade: 0,
      decodedFrames: 0,
      evictions: 0,
      lookaheadDeferred: 0,
      pulled: 0,
      pulledDecodes: 0,
    },
  }
  videoFrameStores.add(store)
  return store
}

export const disposeVideoFrameStore = (store: VideoFrameStore): void => {
  videoFrameStores.delete(store)
  forgetByteTotals()
  disposeRangeRuntime(store.reads)
  for (const session of store.sessions) closeDecoderSession(session, 'disposed')
  for (const waiters of store.waiters.values()) {
    // Whoever still waits for a frame is answered with a cancellation, as no later pass will serve
    // them.
    for (const waiter of waiters) waiter.settle({ cancelled: true })
  }
  for (const { copies } of store.held.values()) {
    // The store owns these textures, and clearing `held` would just drop the references, so they
    // are closed first.
    for (const texture of copies.values()) texture.close()
  }
  const { held, wanted, requested, queued, lookaheads, registered } = store
  const { failed, retried, softwareOnly, leftOut, budgetLost, deferred } = store
  // Emptied in place, so code that still has one of these collections sees it empty too.
  for (const records of [held, wanted, requested, queued, lookaheads, registered]) records.clear()
  for (const marks of [failed, retried, softwareOnly, leftOut]) marks.clear()
  for (const marks of [budgetLost, deferred]) marks.clear()
  store.bareFrames.clear()
  // Kept in step with `held`, which is empty by now.
  store.heldBytes = 0
  store.readAhead = emptyReadAhead()
  store.isInPass = false
}
