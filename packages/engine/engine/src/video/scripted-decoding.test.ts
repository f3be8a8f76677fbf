/*
 * Tests the frame store against scripted decoders and scripted time, from drawing passes and waits
 * to decoder failures, left-out frames, the byte budget, failing reads and stalls. A test states
 * its demand between the begin and the end of a pass, or starts a wait, and then steps the
 * decoders itself when it wants frames. Timers are advanced by hand, so timeouts are reached
 * without really waiting. Each store opened here is remembered and disposed after its test.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { afterEach, describe, expect, test, vi } from 'vitest'

import type { VideoAsset } from '../containers/index.ts'
import { madeUpVideo } from '../testing/made-up-video.ts'
import type { MadeUpVideo } from '../testing/made-up-video.ts'
import { createScriptedDecoders } from '../testing/scripted-decoders.ts'
import type { ScriptedDecoders } from '../testing/scripted-decoders.ts'
import { settle, useScriptedTime } from '../testing/scripted-time.ts'
import { onTraceBreach } from '../trace/index.ts'
import {
  beginVideoDemandPass,
  countBudgetLostFrames,
  createVideoFrameStore,
  describeVideoFrameStatus,
  disposeVideoFrameStore,
  endVideoDemandPass,
  nearestHeldFrame,
  queueVideoFrame,
  registerVideoLookahead,
  requestVideoFrame,
  waitForVideoFrame,
} from './index.ts'
import type { FrameCopy, FrameRequest, VideoFrameStore, VideoLookahead } from './index.ts'
import { frameBudget, frameBytesInUse } from './planning/frame-bytes.ts'

useScriptedTime()

const FULL: FrameCopy = { width: 1920, height: 1080 }
const SMALL: FrameCopy = { width: 320, height: 180 }
const FRAME_TICKS = TICKS_PER_SECOND / 30

const stores: VideoFrameStore[] = []
// splice(0) empties the list while handing out its stores, so none is disposed again after the
// next test.
afterEach(() => {
  for (const store of stores.splice(0)) disposeVideoFrameStore(store)
})

const open = (decoders: ScriptedDecoders = createScriptedDecoders()) => {
  const { copyFrame, configureDecoder } = decoders
  const store = createVideoFrameStore({ decoding: 'latency', copyFrame, configureDecoder })
  stores.push(store)
  return { store, decoders }
}

/**
 * The given facts come last and override the defaults. By default the keyframes are at 0, 30, 60
 * and so on, which the sample numbers expected below rely on.
 */
const video = (key: string, facts: Partial<MadeUpVideo> = {}): VideoAsset =>
  madeUpVideo({ key, frames: 300, keyframeInterval: 30, isReordered: false, ...facts })

const request = (asset: VideoAsset, frameNumber: number, copies = [SMALL]): FrameRequest => ({
  asset,
  frameNumber,
  copies,
  caller: 'test',
})

const now = (): number => performance.now()

/** Lets the decoders do all that they can do. */
const decodeAll = async ({ made }: ScriptedDecoders): Promise<void> => {
  // A step can start work that needs a settle before others can go on, so rounds repeat until one
  // passes in which no step did anything.
  let hasWorked = true
  while (hasWorked) {
    hasWorked = false
    await settle()
    for (const decoder of made) while (decoder.step()) hasWorked = true
  }
}

const draw = (store: VideoFrameStore, state: () => void): void => {
  beginVideoDemandPass(store, now())
  state()
  endVideoDemandPass(store)
}

const openDecodersOf = ({ made }: ScriptedDecoders): string[] =>
  made.filter(({ state }) => state === 'configured').map(({ asset }) => asset.key)

describe('the six decoders of the page', () => {
  test('a frame that is seen takes the decoder of the one that is needed last', async () => {
    const { store, decoders } = open()
    const queued = ['a', 'b', 'c', 'd', 'e', 'f'].map((key) => video(key))
    // Demand is stated anew in each pass. The place rises from 0 for a to 5 for f, so f is needed
    // last.
    const state = (): void =>
      queued.forEach((asset, place) => queueVideoFrame(store, request(asset, 9), place))
    draw(store, state)
    // Only settled, not stepped, so all six decoders still have their work when the seen frame
    // comes.
    await settle()
    expect(openDecodersOf(decoders)).toEqual(['a', 'b', 'c', 'd', 'e', 'f'])
    draw(store, () => {
      state()
      requestVideoFrame(store, request(video('seen'), 3))
    })
    await settle()
    expect(openDecodersOf(decoders)).toEqual(['a', 'b', 'c', 'd', 'e', 'seen'])
  })

  test('transparency takes two, and nobody gives up what is needed as much', async () => {
    const { store, decoders } = open()
    const seen = ['a', 'b', 'c', 'd', 'e'].map((key) => video(key))
    const clear = video('clear', { hasAlpha: true })
    // The five plain videos take one decoder each, and the one that is left is not enough for the
    // two of the clear video. All six frames are needed now, so none gives way and the clear one
    // waits.
    draw(store, () =>
      [...seen, clear].forEach((asset) => requestVideoFrame(store, request(asset, 9))),
    )
    await settle()
    expect(openDecodersOf(decoders)).toEqual(['a', 'b', 'c', 'd', 'e'])
    expect(describeVideoFrameStatus(store, clear, 9)).toContain(
      'decoder not made: waiting for one of the 6 decoders',
    )
  })
})

describe('a decoder that fails', () => {
  test('is replaced by one in software, and after that the frame is given up', async () => {
    const { store, decoders } = open()
    const asset = video('broken')
    const state = (): void => void requestVideoFrame(store, request(asset, 3))
    draw(store, state)
    await settle()
    decoders.made[0]!.fail(new DOMException('no such codec', 'OperationError'))
    await settle()
    expect(decoders.made.map(({ software }) => software)).toEqual([false, true])
    decoders.made[1]!.fail(new DOMException('still not', 'EncodingError'))
    await settle()
    expect(requestVideoFrame(store, request(asset, 3)).error).toMatchObject({
      code: 'decode',
      message: 'still not',
      retryable: false,
    })
    // A pass without the frame comes before the one that asks for it again, and then the frame is
    // decoded after all, although its error was not retryable.
    draw(store, () => undefined)
    draw(store, state)
    await decodeAll(decoders)
    expect(requestVideoFrame(store, request(asset, 3)).frame).toBeDefined()
  })

  test('only because the browser took it back does not count', async () => {
    const { store, decoders } = open()
    draw(store, () => requestVideoFrame(store, request(video('a'), 3)))
    // Four failures are twice as many as end the frame in the test above. The newest decoder is
    // failed each time, as each failure brings a replacement.
    for (let time = 0; time < 4; time += 1) {
      await settle()
      decoders.made.at(-1)!.fail(new DOMException('reclaimed', 'QuotaExceededError'))
    }
    await decodeAll(decoders)
    expect(requestVideoFrame(store, request(video('a'), 3)).frame).toBeDefined()
  })

  test('to give its frames is flushed, and may keep none even then', async () => {
    const { store, decoders } = open()
    const waiting = waitForVideoFrame(store, request(video('slow'), 3), { now })
    await settle()
    decoders.made[0]!.isWithholding = true
    // Twelve turns of 250 ms give the store 3 seconds of scripted time to notice that the decoder
    // holds back its frames.
    for (let turn = 0; turn < 12; turn += 1) {
      await decodeAll(decoders)
      vi.advanceTimersByTime(250)
    }
    expect((await waiting).frame?.frameNumber).toBe(3)
  })
})

describe('a frame that decoders leave out', () => {
  const waitFor = async (decoders: ScriptedDecoders, frame: number) => {
    const { store } = open(decoders)
    const asset = video('phone', { isReordered: true })
    const waiting = waitForVideoFrame(store, request(asset, frame), { now })
    // 40 turns of 250 ms are 10 seconds, enough for a second decoder to be tried after the first.
    for (let turn = 0; turn < 40; turn += 1) {
      await decodeAll(decoders)
      vi.advanceTimersByTime(250)
    }
    return waiting
  }

  test('is shown as the next one, once a second decoder has left it out too', async () => {
    const decoders = createScriptedDecoders(({ rank }) => rank === 31)
    const { frame } = await waitFor(decoders, 31)
    expect(frame).toMatchObject({ frameNumber: 31 })
    // The copy is kept as frame 31 but carries the time of frame 32: 32 / 30 seconds, rounded to
    // 1,066,667 microseconds.
    expect([...frame!.copies.values()]).toMatchObject([{ timestamp: Math.round(32e6 / 30) }])
    expect(decoders.made.length).toBe(2)
    expect(decoders.openFrames).toBe(0)
  })

  test('fails when nothing comes after it', async () => {
    // Everything from rank 31 on is left out, so there is no later frame to show instead.
    const { error } = await waitFor(
      createScriptedDecoders(({ rank }) => rank > 30),
      31,
    )
    expect(error).toMatchObject({ name: 'VideoDecoderStallError' })
  })
})

describe('the budget', () => {
  // The ticks stay at 0, so nothing is passed, and the frames offered run from 1 up to frames - 1.
  const playing = (asset: VideoAsset, copies: FrameCopy[], frames = 200): VideoLookahead => ({
    ticks: 0,
    next(after) {
      const frame = Math.floor(after / FRAME_TICKS) + 1
      if (frame >= frames) return undefined
      return { ticks: frame * FRAME_TICKS, requests: [request(asset, frame, copies)] }
    },
  })

  test('ends the looking ahead, and never refuses what is seen', async () => {
    const { store, decoders } = open()
    const [asset, other] = [video('a'), video('b')]
    const playhead = playing(asset, [FULL])
    draw(store, () => registerVideoLookahead(store, playhead))
    await decodeAll(decoders)
    // Between 21 and 31 full-size frames are held, far fewer than the 199 that the playhead
    // offers. They start at frame 1, so the frames around the number held are where the refusals
    // begin.
    const ahead = store.held.size
    expect(ahead).toBeGreaterThan(20)
    expect(ahead).toBeLessThan(32)
    expect(countBudgetLostFrames(store, asset, [ahead, ahead + 1, ahead + 2])).toBeGreaterThan(0)
    // The lookahead has filled the budget, yet the seen frame of the other video must get in, and
    // the total must still fit afterwards.
    draw(store, () => {
      registerVideoLookahead(store, playhead)
      requestVideoFrame(store, request(other, 0, [FULL]))
    })
    await decodeAll(decoders)
    expect(requestVideoFrame(store, request(other, 0, [FULL])).frame).toBeDefined()
    expect(nearestHeldFrame(store, request(asset, 290, [FULL]))!.frameNumber).toBeLessThan(
      ahead + 1,
    )
    expect(frameBytesInUse()).toBeLessThanOrEqual(frameBudget())
  })

  test('is passed only for what is seen, which is reported once until it holds again', async () => {
    const breaches: string[] = []
    const stop = onTraceBreach(({ code }) => breaches.push(code))
    const { store, decoders } = open()
    const asset = video('a')
    // Forty full-size frames are more than the 31 at most that fitted in the test above, and all
    // of them are needed now.
    const seen = Array.from({ length: 40 }, (_, frame) => request(asset, frame, [FULL]))
    const state = (): void => seen.forEach((one) => requestVideoFrame(store, one))
    for (let pass = 0; pass < 3; pass += 1) {
      draw(store, state)
      await decodeAll(decoders)
    }
    expect(seen.every((one) => requestVideoFrame(store, one).frame)).toBe(true)
    expect(breaches).toEqual(['video.FRAME_BUDGET_MINIMUM'])
    stop()
  })

  test('that refuses a larger copy of a frame that is seen does not have it decoded for ever', async () => {
    const { store, decoders } = open()
    const asset = video('a')
    // Frame 1 is seen in the small size while the playhead wants frames 1 to 3 in full size.
    const playhead = playing(asset, [FULL], 4)
    const state = (): void => {
      requestVideoFrame(store, request(asset, 1))
      registerVideoLookahead(store, playhead)
    }
    draw(store, state)
    await settle()
    // These 31 full-size frames are needed now and crowd out the larger copy of frame 1. Each pass
    // finds that copy missing, but must not start a decoder for it each time, hence the small
    // number of decoders after ten passes.
    const others = Array.from({ length: 31 }, (_, frame) => request(asset, 60 + frame, [FULL]))
    for (let pass = 0; pass < 10; pass += 1) {
      draw(store, () => {
        state()
        for (const other of others) requestVideoFrame(store, other)
      })
      await decodeAll(decoders)
    }
    expect(decoders.made.length).toBeLessThan(5)
  })
})

test('coming frames are read while all decoders are busy with others', async () => {
  const { store, decoders } = open()
  const seen = ['a', 'b', 'c', 'd', 'e', 'f'].map((key) => video(key))
  // Each read is recorded, and its offset serves as the number of the sample, as the expected
  // offsets show.
  const read = vi.fn(async ({ offset, length }) => new Uint8Array(length).fill(offset))
  const next = video('next', { read })
  const frames = [40, 41, 42].map((frame) => ({
    ticks: frame * FRAME_TICKS,
    requests: [request(next, frame)],
  }))
  const playhead: VideoLookahead = {
    ticks: 0,
    next: (after) => frames.find(({ ticks }) => ticks > after),
  }
  draw(store, () => {
    for (const asset of seen) requestVideoFrame(store, request(asset, 9))
    registerVideoLookahead(store, playhead)
  })
  await vi.waitFor(async () => {
    await settle()
    // Frame 42 can only be decoded from the keyframe at 30, so samples 30 to 42 are read: 13
    // reads, each sample once and in order.
    expect(read.mock.calls.length).toBe(13)
  }, 15_000)
  expect(read.mock.calls.map(([{ offset }]) => offset)).toEqual(
    Array.from({ length: 13 }, (_, sample) => 30 + sample),
  )
  expect(openDecodersOf(decoders)).not.toContain('next')
})

test('a wait outlives a minute without the network, and ends with a failure that stays', async () => {
  const { store, decoders } = open()
  const onlineAt = now() + 60_000
  let failures = 0
  // Sample 3 fails like a lost connection until a minute has passed, and sample 7 fails for good.
  // Frame 5 is decoded from keyframe 0 and must outlast the first fault; frame 9 also needs sample
  // 7.
  const read: MadeUpVideo['read'] = async ({ offset, length }) => {
    if (offset === 7) throw new Error('damaged')
    if (offset === 3 && now() < onlineAt) {
      failures += 1
      throw new TypeError('Failed to fetch')
    }
    return new Uint8Array(length).fill(offset)
  }
  const asset = video('far away', { read })
  const wait = async (frame: number) => {
    const waiting = waitForVideoFrame(store, request(asset, frame), { now })
    // 300 turns of 250 ms make 75 seconds, past the 60 without the network.
    for (let turn = 0; turn < 300; turn += 1) {
      await decodeAll(decoders)
      vi.advanceTimersByTime(250)
    }
    return waiting
  }
  expect((await wait(5)).frame).toMatchObject({ frameNumber: 5 })
  expect(failures).toBeGreaterThan(5)
  expect((await wait(9)).error).toMatchObject({ message: 'damaged' })
})

test('a wait without any progress ends with how things stand', async () => {
  const { store } = open()
  const waiting = waitForVideoFrame(store, request(video('stuck'), 3), { now })
  await settle()
  // The decoder is never stepped, so its submitted sample stays in flight. Six seconds are past
  // the limit, and the message must name a time from 5000 to 5999 ms.
  vi.advanceTimersByTime(6000)
  expect((await waiting).error).toMatchObject({
    name: 'VideoWaitStalledError',
    message: expect.stringMatching(
      /^Video wait for frame 3 made no progress for 5\d{3} ms: video stuck: frame 3 of 300 missing; decoder d\d+: 1 of 300 samples submitted from keyframe 0, output through frame -1, goal 3, 1 queued, 1 in flight/,
    ),
  })
})

test('the time that the computer slept is no stall', async () => {
  const { store } = open()
  let sleptMs = 0
  const waiting = waitForVideoFrame(store, request(video('stuck'), 3), {
    now: () => now() + sleptMs,
  })
  const settled = vi.fn<() => void>()
  void waiting.then(settled)
  await settle()
  vi.advanceTimersByTime(1000)
  // An hour passes on the clock while the timers move on by one second, and that gap must not
  // count towards the stall.
  sleptMs = 3_600_000
  vi.advanceTimersByTime(1000)
  await settle()
  expect(settled).not.toHaveBeenCalled()
  // Another 5 seconds with the timers running do end the wait.
  vi.advanceTimersByTime(5000)
  expect((await waiting).error).toMatchObject({ name: 'VideoWaitStalledError' })
})

test('what is stated outside its order or range is refused', () => {
  const { store } = open()
  const asset = video('a')
  const playhead = { ticks: 0, next: () => undefined }
  // No pass has begun yet, so stating demand and ending a pass are both refused.
  expect(() => queueVideoFrame(store, request(asset, 0), 0)).toThrow('within a video demand pass')
  expect(() => registerVideoLookahead(store, playhead)).toThrow('within a video demand pass')
  expect(() => endVideoDemandPass(store)).toThrow('Video demand pass is not active')
  beginVideoDemandPass(store, 0)
  expect(() => beginVideoDemandPass(store, 0)).toThrow('Video demand pass is already active')
  expect(() => queueVideoFrame(store, request(asset, 0), -1)).toThrow('place -1 is not a number')
  // The frames of this video are 0 to 299, so 300 is the first number out of range.
  expect(() => requestVideoFrame(store, request(asset, 300))).toThrow(
    'Video frame 300 of a is not one of its 300 frames',
  )
  const loop = { repetition: 0.5 }
  expect(() => requestVideoFrame(store, { ...request(asset, 0), loop })).toThrow(
    'Video test repetition 0.5 is not a whole number from 0',
  )
})
