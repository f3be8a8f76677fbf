/*
 * Turns the immediate answer of requestVideoFrame into a promise that settles with a frame, an
 * error or a cancellation. A waiter is kept in store.waiters under its frame's key, and its want
 * is merged into store.wanted at the end of each pass, so the frame stays wanted without being
 * asked for again. Meanwhile a timer dispatches, and settles with an error once nothing has moved
 * for STALL_LIMIT_MS. Settling clears the timer, the abort listener and the waiter.
 */
import { VideoWaitStalledError } from '../../decoder-reports/index.ts'
import { createWant, positionOfRequest } from '../state/frame-requests.ts'
import type {
  DecoderSession,
  FrameRequest,
  FrameWaiter,
  FrameWant,
  VideoFrameStore,
  WaitOutcome,
} from '../state/frame-store.ts'
import { NEEDED_NOW } from '../state/needs.ts'
import { describeVideoFrameStatus } from './frame-status.ts'
import { addRequest, requestVideoFrame } from './request-frame.ts'

const CHECK_INTERVAL_MS = 250
const STALL_LIMIT_MS = 5000
/** Between two checks; what is longer, the computer slept or the page was held back. */
const LONGEST_CHECK_MS = 1000

export type WaitOptions = {
  /** The caller's clock, in milliseconds. */
  now: () => number
  signal?: AbortSignal
}

/**
 * The waiter's own want is a separate object; the session is found on the store's want of the same
 * key.
 */
const sessionOf = (store: VideoFrameStore, { key }: FrameWant): DecoderSession | undefined =>
  store.wanted.get(key)?.session

/** Changes whenever anything moves towards the frame. */
const progressOf = (store: VideoFrameStore, want: FrameWant): string => {
  // Decoded frames and bytes are counted for the whole store, so work on other frames also counts
  // as progress.
  const session = sessionOf(store, want)
  return JSON.stringify([
    store.stats.decodedFrames,
    store.reads.completedBytes,
    store.held.has(want.key),
    session?.nextSubmitSample,
    session?.flush?.settled,
    store.failed.get(want.key)?.message,
  ])
}

const addWaiter = (store: VideoFrameStore, waiter: FrameWaiter): void => {
  const { key } = waiter.want
  const waiters = store.waiters.get(key) ?? new Set()
  store.waiters.set(key, waiters)
  waiters.add(waiter)
}

const removeWaiter = (store: VideoFrameStore, waiter: FrameWaiter): void => {
  const waiters = store.waiters.get(waiter.want.key)
  waiters?.delete(waiter)
  if (waiters?.size === 0) store.waiters.delete(waiter.want.key)
}

/** Bytes are on their way, or will be asked for again: the network may be gone for a while. */
const isReading = (store: VideoFrameStore, want: FrameWant): boolean =>
  store.reads.pendingRequests > 0 || sessionOf(store, want)?.readError?.retryable === true

/** Looks after a waiting frame: lets decoding go on, and gives up when nothing moves. */
const watchProgress = (
  store: VideoFrameStore,
  { asset, frameNumber }: FrameRequest,
  waiter: FrameWaiter,
  now: () => number,
): ReturnType<typeof setInterval> => {
  let progress = progressOf(store, waiter.want)
  let checkedAt = now()
  let quietMs = 0
  return setInterval(() => {
    store.now = now()
    // A gap of 60,000 ms adds only 1,000, so one long sleep cannot reach the limit by itself.
    quietMs += Math.min(store.now - checkedAt, LONGEST_CHECK_MS)
    checkedAt = store.now
    const current = progressOf(store, waiter.want)
    if (isReading(store, waiter.want) || current !== progress) {
      progress = current
      quietMs = 0
    }
    if (quietMs < STALL_LIMIT_MS) {
      store.dispatch()
      return
    }
    const status = describeVideoFrameStatus(store, asset, frameNumber)
    const message = `Video wait for frame ${frameNumber} made no progress for ${Math.round(quietMs)} ms: ${status}`
    waiter.settle({ error: new VideoWaitStalledError(message) })
  }, CHECK_INTERVAL_MS)
}

/** Waits until a frame is there, however long its bytes take. */
export const waitForVideoFrame = async (
  store: VideoFrameStore,
  request: FrameRequest,
  { now, signal }: WaitOptions,
): Promise<WaitOutcome> => {
  store.now = now()
  if (signal?.aborted) return { cancelled: true }
  const { frame, error } = requestVideoFrame(store, request)
  if (frame) return { frame }
  // A retryable error does not end the wait; any other gives its cause at once.
  if (error && !error.retryable) return { error: error.cause }
  const want = createWant(request, positionOfRequest(request))
  const wants = new Map([[want.key, want]])
  addRequest(wants, request, NEEDED_NOW)
  return new Promise((resolve) => {
    const cancel = (): void => waiter.settle({ cancelled: true })
    const waiter: FrameWaiter = {
      want,
      settle(outcome) {
        // The timer is declared further down, so settle must not run before watchProgress has
        // returned; its first check comes only after CHECK_INTERVAL_MS.
        clearInterval(timer)
        signal?.removeEventListener('abort', cancel)
        removeWaiter(store, waiter)
        // A frame that comes after the abort is given as cancelled.
        resolve(outcome.frame && signal?.aborted ? { cancelled: true } : outcome)
      },
    }
    addWaiter(store, waiter)
    const timer = watchProgress(store, request, waiter, now)
    // No await stands between the aborted check at the top and this line, so an abort cannot fall
    // between them unheard.
    signal?.addEventListener('abort', cancel)
  })
}
