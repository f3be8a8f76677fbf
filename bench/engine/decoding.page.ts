/*
 * Measures the engine's frame store in three ways: decoding straight through, seeking to scattered
 * frames and playing against the clock. The first two are set against a plain decoder, the last
 * counts pictures that were not ready in time. During playback each frame gets a demand pass, in
 * which the frame is requested and the playhead registered for lookahead between the begin and end
 * calls. The store, playhead and request helpers are exported for use by other measures.
 */
import {
  frameIndexAtTicks,
  frameTicks,
  openVideoIndex,
  trimMediaCaches,
} from '../../packages/engine/engine/src/index.ts'
import type { VideoAsset } from '../../packages/engine/engine/src/index.ts'
import {
  beginVideoDemandPass,
  createVideoFrameStore,
  disposeVideoFrameStore,
  endVideoDemandPass,
  registerVideoLookahead,
  requestVideoFrame,
  waitForVideoFrame,
} from '../../packages/engine/engine/src/video/index.ts'
import type { FrameRequest, VideoFrameStore } from '../../packages/engine/engine/src/video/index.ts'
import { compare, freshSource } from './comparing.page.ts'
import { openPlainDecoder } from './plain-decoder.page.ts'
import type { Plan } from './plan.page.ts'

const now = (): number => performance.now()

/**
 * The source's random id is also the key, so opening the same url twice never meets an earlier
 * index under that key.
 */
export const openVideo = (url: string): Promise<VideoAsset> => {
  const source = freshSource(url)
  return openVideoIndex({ assetId: 'video', key: source.id, source })
}

/** Copies that hold no picture: what remains is decoding and its bookkeeping. */
export const createEmptyStore = (): VideoFrameStore =>
  createVideoFrameStore({
    decoding: 'latency',
    // Each copy has the size that was asked for, an empty handle and a close that does nothing, so
    // no graphics context is needed.
    copyFrame: (_, copies) =>
      copies.map(({ width, height }) => ({
        width,
        height,
        handle: { texture: {}, width, height },
        close: () => undefined,
      })),
  })

export const requestOf = (asset: VideoAsset, frameNumber: number): FrameRequest => ({
  asset,
  frameNumber,
  copies: [{ width: 320, height: 180 }],
  caller: 'bench',
})

export const createPlayhead = (asset: VideoAsset) => {
  // One object is registered again and again and moved in place: moveTo must run before the pass,
  // so that ticks already stand at the current frame.
  const playhead = {
    ticks: 0,
    moveTo(frame: number) {
      playhead.ticks = frameTicks(asset, frame)
    },
    next(after: number) {
      // A tick within frame 7 offers frame 8. In a file of 100 frames, a tick within frame 99
      // gives 100, so there is nothing left to offer.
      const frame = frameIndexAtTicks(asset, after) + 1
      if (frame >= asset.video.frames.length) return undefined
      return { ticks: frameTicks(asset, frame), requests: [requestOf(asset, frame)] }
    },
  }
  return playhead
}

const waitFor = async (store: VideoFrameStore, asset: VideoAsset, frame: number): Promise<void> => {
  const outcome = await waitForVideoFrame(store, requestOf(asset, frame), { now })
  // An outcome without a frame carries an error or was cancelled. Both throw, so a frame that
  // never came cannot pass for a fast one.
  if (!outcome.frame) throw outcome.error ?? new Error('Cancelled')
}

const { port1, port2 } = new MessageChannel()

/**
 * A message gives a real task without the minimum delay that browsers put on nested timers. A
 * resolved promise would only queue a microtask, and decoder callbacks would not get their turn.
 */
const nextTask = (): Promise<void> =>
  new Promise((resolve) => {
    port1.addEventListener('message', () => resolve(), { once: true })
    // With addEventListener a port holds its messages back until it is started; starting it again
    // does nothing.
    port1.start()
    port2.postMessage(undefined)
  })

export const measureDecoding = async ({ urls }: Plan): Promise<string[]> => {
  const asset = await openVideo(urls.minute)
  const plain = await openPlainDecoder(asset, urls.minute)
  const frames = asset.video.frames.length
  const playThrough = async (): Promise<void> => {
    // A new store each round, so that no round finds the frames of the one before.
    const store = createEmptyStore()
    const playhead = createPlayhead(asset)
    for (let frame = 0; frame < frames; frame += 1) {
      playhead.moveTo(frame)
      beginVideoDemandPass(store, now())
      const { frame: held } = requestVideoFrame(store, requestOf(asset, frame))
      registerVideoLookahead(store, playhead)
      endVideoDemandPass(store)
      // The wait comes after the pass has ended, when both the request and the lookahead are known
      // to the store.
      if (!held) await waitFor(store, asset, frame)
      // Whoever uses the frame leaves the thread in between, as an encoder does.
      await nextTask()
    }
    disposeVideoFrameStore(store)
  }
  const title = `decoding ${frames} frames of 720p, relative to a plain decoder`
  const line = await compare(title, playThrough, () => plain.decode(0, frames - 1))
  plain.close()
  return [line]
}

/**
 * Sorts a copy and takes the element at floor(length × part): of 40 times, 0.5 gives index 20 and
 * 0.95 gives index 38. The part must be below 1, and an empty list gives undefined.
 */
export const quantile = (times: readonly number[], part: number): number =>
  times.toSorted((a, b) => a - b)[Math.floor(times.length * part)]!

export const measureSeeking = async ({ urls }: Plan): Promise<string[]> => {
  const asset = await openVideo(urls.minute)
  const plain = await openPlainDecoder(asset, urls.minute)
  const store = createEmptyStore()
  const times: Record<'plain' | 'engine', number[]> = { plain: [], engine: [] }
  for (let seek = 0; seek < 40; seek += 1) {
    // Scatters the targets: seeks 0, 1 and 2 give 37, 1140 and 2243 before the remainder is taken,
    // and each run visits the same frames.
    const frame = (seek * 1103 + 37) % asset.video.frames.length
    const start = now()
    await plain.decode(frame, frame)
    const middle = now()
    await waitFor(store, asset, frame)
    times.plain.push(middle - start)
    times.engine.push(now() - middle)
    // A pass that asks for nothing, placed after the second time is taken so that it does not
    // count towards the seek.
    beginVideoDemandPass(store, now())
    endVideoDemandPass(store)
  }
  disposeVideoFrameStore(store)
  plain.close()
  return [0.5, 0.95].map((part) => {
    // Each side has its own quantile, so the two times compared may belong to different seeks.
    const [engine, least] = [quantile(times.engine, part), quantile(times.plain, part)]
    const name = part === 0.5 ? 'median' : '95th percentile'
    return `seeking in 720p, ${name}, relative to a plain decoder: ${(engine / least).toFixed(2)} (${engine.toFixed(0)} ms against ${least.toFixed(0)} ms)`
  })
}

export const measurePlaying = async ({ urls }: Plan): Promise<string[]> => {
  const asset = await openVideo(urls.small)
  const store = createEmptyStore()
  const steps: number[] = []
  const timed = (): void => {
    const start = now()
    dispatch()
    steps.push(now() - start)
  }
  // Taken out before the store's own is replaced, so that timed calls the original and not itself.
  const { dispatch } = store
  Object.assign(store, { dispatch: timed })
  const playhead = createPlayhead(asset)
  await waitFor(store, asset, 0)
  // Drops the steps spent on the first frame; only those of playback count.
  steps.length = 0
  const start = now()
  let late = 0
  let drawn = 0
  for (;;) {
    await new Promise(requestAnimationFrame)
    // The clock chooses the frame at 30 a second: after 1.04 s it is frame 31. A slow callback
    // skips frames, a fast display asks for the same one twice, and at 600, after 20 s, the loop
    // ends.
    const frame = Math.floor(((now() - start) * 30) / 1000)
    if (frame >= 600) break
    playhead.moveTo(frame)
    beginVideoDemandPass(store, now())
    // Nothing waits here: a frame that is not there now is late, even if it arrives a moment
    // afterwards.
    if (!requestVideoFrame(store, requestOf(asset, frame)).frame) late += 1
    registerVideoLookahead(store, playhead)
    endVideoDemandPass(store)
    trimMediaCaches()
    drawn += 1
  }
  disposeVideoFrameStore(store)
  const facts = `dispatch ${quantile(steps, 0.5).toFixed(2)} ms, 99th percentile ${quantile(steps, 0.99).toFixed(2)} ms, longest ${Math.max(...steps).toFixed(2)} ms`
  return [`playing 20 s of a small video: ${late} of ${drawn} pictures late, ${facts}`]
}
