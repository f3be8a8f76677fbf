/*
 * Plays 200 random actions on two stores that share one budget and one pool of decoders, and
 * checks the shared limits after each action. The actions are waits, draw passes, new playheads,
 * passing time, failing decoders and decoders that withhold frames; the choices come from one
 * seeded generator, so a seed repeats its schedule. After that the decoders run until every wait
 * is answered, and the stores are disposed to see that no texture or decoder is left open. What a
 * store shows is compared with the timestamp of the requested frame.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { expect, test, vi } from 'vitest'

import { sampleOfFrame, unitsToMicroseconds } from '../containers/index.ts'
import type { VideoAsset } from '../containers/index.ts'
import { madeUpVideo } from '../testing/made-up-video.ts'
import { createScriptedDecoders } from '../testing/scripted-decoders.ts'
import type { ScriptedTexture } from '../testing/scripted-decoders.ts'
import { settle, useScriptedTime } from '../testing/scripted-time.ts'
import { openDecoderCount } from './decoding/decoder-pool.ts'
import {
  beginVideoDemandPass,
  createVideoFrameStore,
  disposeVideoFrameStore,
  endVideoDemandPass,
  queueVideoFrame,
  registerVideoLookahead,
  requestVideoFrame,
  waitForVideoFrame,
} from './index.ts'
import type {
  FrameCopy,
  FrameRequest,
  HeldFrame,
  VideoFrameStore,
  VideoLookahead,
} from './index.ts'
import {
  copyNeed,
  decoderMemoryBytes,
  frameBudget,
  frameBytesInUse,
} from './planning/frame-bytes.ts'
import { copyBytes } from './state/frame-copies.ts'

const FRAME_TICKS = TICKS_PER_SECOND / 30

/** The same numbers for the same seed. */
const createRandom = (seed: number) => {
  let state = seed
  const below = (limit: number): number => {
    // The state stays below 2 ** 32, so the product is at most about 7.15e15, below 2 ** 53, and
    // the numbers stay exact. Seed 4 first gives 1,020,562,323, a share of 0.238, so the first
    // pick among the four videos is index 0, the plain one.
    state = (state * 1_664_525 + 1_013_904_223) % 2 ** 32
    return Math.floor((state / 2 ** 32) * limit)
  }
  const oneOf = <Value>(values: readonly Value[]): Value => values[below(values.length)]!
  return { below, oneOf }
}
type Random = ReturnType<typeof createRandom>

/**
 * Marks the errors that the schedule causes itself, so that a wait can tell them from real faults.
 */
const BROKEN = 'broken for the test'
const FAILURES = ['EncodingError', 'OperationError', 'QuotaExceededError']

const FULL: FrameCopy = { width: 1920, height: 1080 }
const SMALL: FrameCopy = { width: 640, height: 360 }
const PART: FrameCopy = { width: 100, height: 100, region: { x: 0, y: 0, width: 200, height: 200 } }
/**
 * The empty list asks for a frame without any copy, and [SMALL, FULL] for two copies of one frame.
 */
const COPIES = [[FULL], [SMALL], [SMALL, FULL], [PART], []]

const madeUpVideos = (): VideoAsset[] => [
  madeUpVideo({ key: 'plain', frames: 300, keyframeInterval: 30, isReordered: false }),
  madeUpVideo({
    key: 'reordered',
    frames: 300,
    keyframeInterval: 60,
    isReordered: true,
    shown: [25, 275],
  }),
  madeUpVideo({ key: 'short', frames: 7, keyframeInterval: 7, isReordered: true }),
  madeUpVideo({
    key: 'clear',
    frames: 90,
    keyframeInterval: 15,
    isReordered: false,
    hasAlpha: true,
  }),
]

/**
 * Positions run on past the end of a video: position 16 of the one with 7 frames is frame 2 in
 * repetition 2.
 */
const requestAt = (asset: VideoAsset, position: number, copies: FrameCopy[]): FrameRequest => {
  const { length } = asset.video.frames
  const loop = { repetition: Math.floor(position / length) }
  return { asset, frameNumber: position % length, loop, copies, caller: 'playback' }
}

type Playhead = VideoLookahead & { ticks: number; current(): FrameRequest }

/** Plays an asset again and again from a position on. */
const createPlayhead = (asset: VideoAsset, start: number, copies: FrameCopy[]): Playhead => {
  const playhead: Playhead = {
    ticks: 0,
    next(after: number) {
      // The first frame strictly after the given ticks, so asking from a frame's own ticks gives
      // the one behind it.
      const frame = Math.floor(after / FRAME_TICKS) + 1
      if (frame > 400) return undefined
      return { ticks: frame * FRAME_TICKS, requests: [requestAt(asset, start + frame, copies)] }
    },
    current: () => requestAt(asset, start + Math.floor(playhead.ticks / FRAME_TICKS), copies),
  }
  return playhead
}

const expectShows = ({ copies }: HeldFrame, { asset, frameNumber }: FrameRequest): void => {
  const { cts } = sampleOfFrame(asset, frameNumber)
  for (const texture of copies.values()) {
    expect(texture as ScriptedTexture).toMatchObject({
      asset: asset.key,
      timestamp: unitsToMicroseconds(cts, 30),
      isClosed: false,
    })
  }
}

const drawPass = (store: VideoFrameStore, playhead: Playhead, random: Random) => {
  const current = playhead.current()
  beginVideoDemandPass(store, performance.now())
  const { frame } = requestVideoFrame(store, current)
  // The playhead moves only when its frame was there, so playback waits for decoding. The
  // lookahead is registered after that, with the ticks already moved on.
  if (frame) {
    expectShows(frame, current)
    playhead.ticks += FRAME_TICKS
  }
  registerVideoLookahead(store, playhead)
  const later = requestAt(current.asset, random.below(300), [SMALL])
  if (random.below(4) === 0) queueVideoFrame(store, later, random.below(5))
  endVideoDemandPass(store)
}

useScriptedTime()

/** What is held and decoded for frames that are not needed now. */
const bytesNotNeededNow = (stores: readonly VideoFrameStore[]): number => {
  // frameBytesInUse counts both stores together, so what is needed now must be summed over both
  // before it is taken off.
  let needed = 0
  for (const store of stores) {
    for (const { key, copies } of store.held.values()) {
      for (const [copyKey, texture] of copies) {
        if (copyNeed(store, key, copyKey) === 0) needed += copyBytes(texture)
      }
    }
    for (const { need, asset } of store.sessions)
      if (need === 0) needed += decoderMemoryBytes(asset)
  }
  return frameBytesInUse() - needed
}

const runSchedule = async (seed: number): Promise<void> => {
  const random = createRandom(seed)
  const videos = madeUpVideos()
  const decoders = createScriptedDecoders()
  const { copyFrame, configureDecoder } = decoders
  const stores = [1, 2].map(() =>
    createVideoFrameStore({ decoding: 'latency', copyFrame, configureDecoder }),
  )
  const playheads = stores.map(() => createPlayhead(random.oneOf(videos), 0, [SMALL]))
  const waiting = new Set<FrameRequest>()

  const wait = async (store: VideoFrameStore): Promise<void> => {
    const request = requestAt(random.oneOf(videos), random.below(500), random.oneOf(COPIES))
    const controller = new AbortController()
    waiting.add(request)
    // One wait in four is given up after less than 300 ms. An outcome with neither a frame nor an
    // error passes the checks below.
    if (random.below(4) === 0) setTimeout(() => controller.abort(), random.below(300))
    const now = (): number => performance.now()
    const outcome = await waitForVideoFrame(store, request, { now, signal: controller.signal })
    // Removed before the checks, so a wait that throws does not hold up the loop that runs until
    // the set is empty.
    waiting.delete(request)
    if (outcome.frame) expectShows(outcome.frame, request)
    // A frame may fail only when its decoder did, and did so again.
    else if (outcome.error && !outcome.error.message.includes(BROKEN)) throw outcome.error
  }
  const waits: Promise<void>[] = []

  // The draw pass is listed twice, so it is picked in two of seven turns on average.
  const actions: ((index: number) => void)[] = [
    (index) => waits.push(wait(stores[index]!)),
    (index) => drawPass(stores[index]!, playheads[index]!, random),
    (index) => drawPass(stores[index]!, playheads[index]!, random),
    (index) => {
      const copies = random.oneOf(COPIES)
      playheads[index] = createPlayhead(random.oneOf(videos), random.below(300), copies)
    },
    () => vi.advanceTimersByTime(random.below(200)),
    () => {
      const decoder = decoders.made.at(-1)
      const error = new DOMException(BROKEN, random.oneOf(FAILURES))
      if (decoder?.state === 'configured' && random.below(3) === 0) decoder.fail(error)
    },
    () => {
      const decoder = decoders.made.at(-1)
      if (decoder) decoder.isWithholding = random.below(2) === 0
    },
  ]
  const stepDecoders = (times: number): void => {
    for (let step = 0; step < times; step += 1) {
      // Picks among the eight newest decoders, whether they are closed or not.
      if (decoders.made.length > 0) random.oneOf(decoders.made.slice(-8)).step()
    }
  }

  const check = (): void => {
    const working = decoders.made.filter(({ state }) => state !== 'closed')
    // A scripted decoder can stand for more than one real decoder, so their counts are summed.
    const count = working.reduce((sum, decoder) => sum + decoder.decoders, 0)
    expect(count).toBe(openDecoderCount())
    expect(count).toBeLessThanOrEqual(6)
    expect(decoders.openFrames).toBe(0)
    expect(bytesNotNeededNow(stores)).toBeLessThanOrEqual(frameBudget())
  }

  for (let turn = 0; turn < 200; turn += 1) {
    random.oneOf(actions)(random.below(stores.length))
    await settle()
    stepDecoders(random.below(12))
    await settle()
    check()
  }
  for (let turn = 0; waiting.size > 0; turn += 1) {
    // At 10 ms a turn this allows about 30 seconds of scripted time.
    if (turn > 3000) throw new Error(`${waiting.size} requests were never answered`)
    for (const decoder of decoders.made) decoder.step()
    vi.advanceTimersByTime(10)
    await settle()
    check()
  }
  await Promise.all(waits)
  for (const store of stores) disposeVideoFrameStore(store)
  // Textures that were replaced or dropped for room must be closed too, not only those held at the
  // end.
  expect(decoders.textures.filter(({ isClosed }) => !isClosed)).toEqual([])
  expect(openDecoderCount()).toBe(0)
  expect(frameBytesInUse()).toBeLessThanOrEqual(frameBudget())
}

// Some of these once let sessions take each other's decoders without end.
test.each([4, 7, 15, 24, 34, 40])('any order of events, seed %s', runSchedule, 60_000)
