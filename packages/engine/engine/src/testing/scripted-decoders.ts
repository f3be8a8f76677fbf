/*
 * Simulates video decoders whose progress is driven by calls to `step`. Submitted samples wait in
 * a queue, move to the decoded list one step at a time, and leave as frames in presentation order
 * within their run. Decoders, textures and open frames are recorded in shared collections, so a
 * test can see what was made and what is still open. Misuse, such as copying a closed frame,
 * throws at once.
 */
import { unitsToMicroseconds } from '../containers/index.ts'
import type { VideoAsset, VideoSample } from '../containers/index.ts'
import type {
  ConfigureVideoDecoder,
  DecoderEvents,
  VideoDecoderHandle,
} from '../video/decoding/decoder-handle.ts'
import type { CopyFrame, FrameTexture } from '../video/index.ts'

/** Decoders that work only when they are told to, for tests of every order of events. */

export type ScriptedDecoder = VideoDecoderHandle & {
  readonly asset: VideoAsset
  readonly software: boolean
  readonly outputs: number
  /** Takes a sample from the queue, or gives out a frame; false when there is nothing to do. */
  step(): boolean
  fail(error: Error): void
  /** Keeps every frame until it is flushed. */
  isWithholding: boolean
}

export type ScriptedTexture = FrameTexture & { asset: string; timestamp: number; isClosed: boolean }

export type ScriptedDecoders = {
  readonly made: ScriptedDecoder[]
  readonly textures: ScriptedTexture[]
  readonly openFrames: number
  configureDecoder: ConfigureVideoDecoder
  copyFrame: CopyFrame
}

type Frame = { asset: string; timestamp: number }

/**
 * Samples for which `leavesOut` is true are taken from the queue but never become frames.
 */
export const createScriptedDecoders = (
  leavesOut: (sample: VideoSample) => boolean = () => false,
): ScriptedDecoders => {
  const made: ScriptedDecoder[] = []
  const textures: ScriptedTexture[] = []
  // Holds a bare object for each frame given out and not yet closed, so its size reveals leaked
  // frames.
  const openFrames = new Set<object>()

  const textureOf = ({ asset, timestamp }: Frame, size: { width: number; height: number }) => {
    const texture: ScriptedTexture = {
      width: size.width,
      height: size.height,
      handle: { texture: {}, width: size.width, height: size.height },
      asset,
      timestamp,
      isClosed: false,
      close() {
        if (texture.isClosed) throw new Error('A texture was closed twice')
        texture.isClosed = true
      },
    }
    textures.push(texture)
    return texture
  }

  const openDecoder = (
    asset: VideoAsset,
    events: DecoderEvents,
    software: boolean,
  ): ScriptedDecoder => {
    let state: CodecState = 'configured'
    let needsKeyframe = true
    let outputs = 0
    let queue: VideoSample[] = []
    let decoded: VideoSample[] = []
    let flushed: (() => void) | undefined
    // Counts keyframes submitted so far; each sample remembers its run so that output can be
    // ordered across repeats.
    let run = 0
    const runs = new Map<VideoSample, number>()

    const give = (): boolean => {
      // The run outweighs the rank as long as ranks stay below a million: rank 5 of run 1 gives
      // 1,000,005 and precedes rank 0 of run 2 at 2,000,000.
      const order = (sample: VideoSample): number => runs.get(sample)! * 1e6 + sample.rank
      const sample = decoded.toSorted((a, b) => order(a) - order(b))[0]!
      decoded = decoded.filter((other) => other !== sample)
      outputs += 1
      const frame = {}
      openFrames.add(frame)
      const timestamp = unitsToMicroseconds(sample.cts, sample.timescale)
      const close = (): void => void openFrames.delete(frame)
      events.output({
        timestamp,
        close,
        // Copying uses up the frame: it is closed first, so a second copy throws, while the
        // textures live on separately.
        copy(copies) {
          if (!openFrames.has(frame)) throw new Error('A closed frame was copied')
          close()
          return copies.map((copy) => textureOf({ asset: asset.key, timestamp }, copy))
        },
      })
      return true
    }

    const decoder: ScriptedDecoder = {
      asset,
      software,
      isWithholding: false,
      decoders: asset.video.planes.kind === 'alpha' ? 2 : 1,
      get outputs() {
        return outputs
      },
      submit(sample, bytes) {
        if (state === 'closed') throw new Error('A closed decoder was fed')
        if (needsKeyframe && !sample.isKeyframe) throw new Error('A run began without a keyframe')
        // Expects the first byte of a sample to be its offset modulo 256, so an offset of 300
        // needs 44. This catches bytes delivered for the wrong sample.
        if (bytes[0] !== sample.offset % 256) throw new Error('A sample came with other bytes')
        needsKeyframe = false
        if (sample.isKeyframe) run += 1
        // Every run is its own: the same sample comes again when the video repeats.
        const own = { ...sample }
        // The map is keyed by object, so without the fresh copy a repeated sample would overwrite
        // the run of its earlier submission.
        runs.set(own, run)
        queue.push(own)
      },
      // Stays pending until `step` has emptied both the queue and the decoded list; closing or
      // failing first leaves it unresolved.
      flush: () => new Promise((resolve) => (flushed = resolve)),
      close() {
        state = 'closed'
      },
      get decodeQueueSize() {
        return queue.length
      },
      get state() {
        return state
      },
      // Does one thing per call: takes in a queued sample, else gives out a frame, else completes
      // a flush. Returning false lets a test loop until nothing is left to do.
      step() {
        if (state === 'closed') return false
        const [sample] = queue
        if (sample) {
          queue = queue.slice(1)
          if (!leavesOut(sample)) decoded.push(sample)
          events.dequeue()
          return true
        }
        // With a hold of 1, the first decoded sample waits for a second before a frame comes out.
        // Withholding raises the hold to infinity, and a flush lowers it to 0 in either case.
        const held = flushed ? 0 : decoder.isWithholding ? Infinity : asset.video.decoderHold
        if (decoded.length > held) return give()
        if (!flushed) return false
        flushed()
        flushed = undefined
        return true
      },
      fail(error) {
        // The state changes before the event, so a handler already sees the decoder closed.
        state = 'closed'
        events.error(error)
      },
    }
    made.push(decoder)
    return decoder
  }

  return {
    made,
    textures,
    get openFrames() {
      return openFrames.size
    },
    configureDecoder: (asset, _decoding, _copyFrame, events, software) =>
      openDecoder(asset, events, software),
    // Makes new textures from one that is still open, keeping its asset and timestamp; the source
    // stays open for its owner to close.
    copyFrame: (source, copies) => {
      if (!('copy' in source)) throw new Error('Scripted frames are copied by their outputs')
      const held = source.copy as ScriptedTexture
      if (held.isClosed) throw new Error('A closed texture was copied')
      return copies.map((copy) => textureOf(held, copy))
    },
  }
}
