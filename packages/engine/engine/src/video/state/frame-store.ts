import type { Tick } from '@kavrix/editor-document'

import type { ByteRange, RangeRuntime } from '../../bytes/index.ts'
import type { VideoAsset } from '../../containers/index.ts'
import { nextTask } from '../../tasks/index.ts'
import type { ConfigureVideoDecoder, VideoDecoderHandle } from '../decoding/decoder-handle.ts'
import type { CopyFrame, FrameCopy, FrameTexture } from './frame-copies.ts'
import type { VideoDecoding } from './video-decoding.ts'

export type FrameRequest = {
  asset: VideoAsset
  /** Counted from the first frame that is shown. */
  frameNumber: number
  loop?: { repetition: number }
  /** None asks only that the frame be decoded. */
  copies: readonly FrameCopy[]
  /** Names the demand in traces and messages. */
  caller: string
}

export type UpcomingFrames = { ticks: Tick; requests: readonly FrameRequest[] }

/** What a playhead will draw next. */
export type VideoLookahead = {
  readonly ticks: Tick
  next(after: Tick): UpcomingFrames | undefined
}

export type FrameFailure = {
  code: 'decode' | 'source-read'
  message: string
  cause: Error
  retryable: boolean
}

export type WantedCopy = { copy: FrameCopy; need: number }

export type FrameWant = {
  readonly key: string
  readonly asset: VideoAsset
  position: number
  /** By their keys. */
  copies: Map<string, WantedCopy>
  /** The smallest need of its copies. */
  need: number
  callers: Set<string>
  session?: DecoderSession
  /** For which coming moments of which playheads the frame is kept, the earliest first. */
  pulls: Map<VideoLookahead, { ticks: Tick; copies: Map<string, FrameCopy> }[]>
}

export type HeldFrame = {
  readonly key: string
  readonly assetId: string
  readonly frameNumber: number
  readonly timestampSeconds: number
  /** By their keys. */
  readonly copies: Map<string, FrameTexture>
  bytes: number
  usedPass: number
  usedAt: number
}

export type FrameAnswer = { frame?: HeldFrame; error?: FrameFailure }

export type WaitOutcome =
  | { frame: HeldFrame; error?: undefined; cancelled?: undefined }
  | { error: Error; frame?: undefined; cancelled?: undefined }
  | { cancelled: true; frame?: undefined; error?: undefined }

export type FrameWaiter = { want: FrameWant; settle: (outcome: WaitOutcome) => void }

/** One run of a platform decoder over one asset, from a keyframe on. */
export type DecoderSession = {
  readonly id: string
  readonly sequence: number
  readonly runtime: VideoFrameStore
  readonly asset: VideoAsset
  readonly software: boolean
  poolWaitReported: boolean
  /** Outputs that became copies. */
  delivered: number
  closed: boolean
  startKeyframe: number
  nextOutputFrame: number
  outputAhead: Set<number>
  outOfOrder: boolean
  nextSubmitSample: number
  outputHighWater: number
  outputLoop: number
  /** The furthest position that it has to give out. */
  goal: number
  need: number
  copies: ReadonlyMap<string, WantedCopy>
  inFlight: number
  /** How far it was fed for the sake of which frame that was needed now. */
  givenNow: { sample: number; frame: number }
  fedFor: number
  callers: Set<string>
  /** The bytes of its next sample are being read. */
  submitting: boolean
  outputs: number
  fed: { ms: number; outputs: number; since?: number }
  readonly createdAt: number
  activeAt: number
  usedAt: number
  /** Positions that a jump left behind; what was fed of them still comes out. */
  skippedOutput: { from: number; to: number }[]
  decoder?: VideoDecoderHandle
  flush?: { reason: string; settled: boolean }
  /** Since when it should be giving frames but gives none. */
  idle?: { outputs: number; pass: number; at: number }
  readStartedAt?: number
  readError?: FrameFailure
}

export type UpcomingWalk = {
  /** The last moment asked for. */
  after: Tick
  offered: UpcomingFrames[]
  /** The last moment whose frames are planned. */
  reach: Tick
}

export type ReadAheadCursor = {
  seenTicks: Tick
  after: Tick
  done: boolean
  frame?: UpcomingFrames
}

export type HeldRange = {
  lookahead: VideoLookahead
  ticks: Tick
  asset: VideoAsset
  sample: number
  range: string
  length: number
}

/** Which samples are read before any decoder asks for them. */
export type ReadAheadWalk = {
  cursors: Map<VideoLookahead, ReadAheadCursor>
  held: HeldRange[]
  ranges: Set<string>
  bytes: number
  /** Sample numbers by media key. */
  walked: Map<string, Set<number>>
  waiting?: { asset: VideoAsset; range: ByteRange; key: string; due: () => number }
}

export type VideoFrameStore = {
  readonly decoding: VideoDecoding
  readonly copyFrame: CopyFrame
  readonly configureDecoder: ConfigureVideoDecoder
  /** Everything here is by frame key unless it says otherwise. */
  readonly held: Map<string, HeldFrame>
  heldBytes: number
  /** Frames that were only to be decoded. */
  readonly bareFrames: Set<string>
  wanted: Map<string, FrameWant>
  readonly requested: Map<string, FrameWant>
  readonly queued: Map<string, FrameWant>
  readonly lookaheads: Map<VideoLookahead, UpcomingWalk>
  readonly registered: Set<VideoLookahead>
  readAhead: ReadAheadWalk
  sessions: DecoderSession[]
  readonly waiters: Map<string, Set<FrameWaiter>>
  readonly failed: Map<string, FrameFailure>
  /** Only sessions with a higher sequence may decode the frame again. */
  readonly retried: Map<string, number>
  readonly softwareOnly: Set<string>
  /** Frames that a decoder did not give although it gave later ones: the next one stands in. */
  readonly leftOut: Set<string>
  /** The oldest loss first. */
  readonly budgetLost: Set<string>
  /** Asset ids whose coming frames did not fit the budget. */
  readonly deferred: Set<string>
  lastPullStop?: string
  readonly reads: RangeRuntime
  readonly dispatch: () => void
  isDispatchScheduled: boolean
  isInPass: boolean
  passes: number
  /** The caller's clock, in milliseconds. */
  now: number
  readonly stats: {
    creations: number
    copiesMade: number
    decodedFrames: number
    evictions: number
    lookaheadDeferred: number
    pulled: number
    pulledDecodes: number
  }
}

/** All stores of the page share one budget and one pool of decoders. */
export const videoFrameStores = new Set<VideoFrameStore>()

export function* allDecoderSessions(): Generator<DecoderSession> {
  for (const { sessions } of videoFrameStores) yield* sessions
}

let lastUse = 0

/** Grows with every use of a frame or a session of the page. */
export const nextUse = (): number => (lastUse += 1)

export const emptyReadAhead = (): ReadAheadWalk => ({
  cursors: new Map(),
  held: [],
  ranges: new Set(),
  bytes: 0,
  walked: new Map(),
})

/**
 * Coming frames that one dispatch looks at. All that is worth looking at, at once, would hold up the
 * picture with which a playback begins.
 */
export const MOST_LOOKED_AT = 24

/** Lets a dispatch that has looked at enough go on after the page has had its turn. */
export const continueVideoDispatch = (store: VideoFrameStore): void => {
  void nextTask().then(() => scheduleVideoDispatch(store))
}

/** Lets decoding go on in a microtask, never inside the caller's operation. */
export const scheduleVideoDispatch = (store: VideoFrameStore): void => {
  if (store.isDispatchScheduled) return
  store.isDispatchScheduled = true
  queueMicrotask(() => {
    store.isDispatchScheduled = false
    store.dispatch()
  })
}
