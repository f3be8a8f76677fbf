/*
 * Turns a video asset into an open decoder behind one handle, whether its pictures need one
 * platform decoder or two. The configuration is built first, its hardware support is noted for
 * reports, and then the asset's planes decide between the colour path and the path with alpha.
 * Samples go in through `submit`; decoded frames come back through `events.output`, wrapped by the
 * function from `createDecodedOutputs`. With alpha, frame pairs stand in between and join both
 * decoders' frames by timestamp.
 */
import { alphaSampleOf, unitsToMicroseconds } from '../../containers/index.ts'
import type { VideoAsset, VideoMediaIndex, VideoSample } from '../../containers/index.ts'
import {
  isDecodeCapabilityRecorded,
  isSoftwareRenderer,
  recordDecodeCapability,
} from '../../device/index.ts'
import { nalUnitsOfSample, stateReorderDepth } from '../../h264/index.ts'
import type { CopyFrame } from '../state/frame-copies.ts'
import type { VideoDecoding } from '../state/video-decoding.ts'
import { toAnnexB } from './annex-b.ts'
import { createDecodedOutputs } from './decoded-outputs.ts'
import type { ConfigureVideoDecoder, DecoderEvents, VideoDecoderHandle } from './decoder-handle.ts'
import { createFramePairs } from './frame-pairs.ts'
import { readingPixels } from './reading-pixels.ts'

/** The picture of transparency is grey: no colour conversion may touch its values. */
const ALPHA_COLOUR_SPACE: VideoColorSpaceInit = {
  fullRange: true,
  matrix: 'bt709',
  primaries: 'bt709',
  transfer: 'bt709',
}

/**
 * Copies the container's configuration and changes two things. The reorder depth is written into
 * the description for AVC alone, and only if there is a description and the depth is above 0;
 * otherwise the description stays as it was.
 */
export const videoDecoderConfig = (
  { video: { decoderConfig, codec, reorderDepth } }: VideoMediaIndex,
  decoding: VideoDecoding,
): VideoDecoderConfig => {
  const { description } = decoderConfig
  const isReordered = codec.startsWith('avc') && reorderDepth > 0
  return {
    ...decoderConfig,
    ...(isReordered &&
      description && { description: stateReorderDepth(description, reorderDepth) }),
    optimizeForLatency: decoding === 'latency',
  }
}

const requireVideoDecoder = (): void => {
  // `typeof` gives 'undefined' for a global that does not exist, where naming it directly would
  // throw a ReferenceError instead of this message.
  if (typeof VideoDecoder === 'undefined') {
    throw new Error('WebCodecs VideoDecoder is not available')
  }
}

/** Notes for error reports whether the machine decodes such pictures in hardware. */
const noteCapability = (configuration: VideoDecoderConfig): void => {
  const { codec, codedWidth: width = 0, codedHeight: height = 0 } = configuration
  const picture = { codec, width, height }
  if (isDecodeCapabilityRecorded(picture)) return
  // Recorded before the answer, which comes later: if the query rejects, 'unknown' stands. The
  // query overrides any software preference in the configuration, as it asks about the machine and
  // not about this decoder.
  recordDecodeCapability({ ...picture, decoder: 'unknown' })
  VideoDecoder.isConfigSupported({
    ...configuration,
    hardwareAcceleration: 'prefer-hardware',
  }).then(
    ({ supported }) => {
      recordDecodeCapability({ ...picture, decoder: supported ? 'hardware' : 'software' })
    },
    () => undefined,
  )
}

/**
 * `configure` can throw at once, for instance on an invalid configuration. The caller then gets no
 * decoder to close, so it is closed here before the error goes on.
 */
const openDecoder = (
  configuration: VideoDecoderConfig,
  output: (frame: VideoFrame) => void,
  { error, dequeue }: Pick<DecoderEvents, 'error' | 'dequeue'>,
): VideoDecoder => {
  const decoder = new VideoDecoder({ output, error })
  decoder.addEventListener('dequeue', dequeue)
  try {
    decoder.configure(configuration)
  } catch (failure) {
    decoder.close()
    throw failure
  }
  return decoder
}

const close = (decoder: VideoDecoder): void => {
  // Closing a closed VideoDecoder throws, and the platform closes one itself when decoding fails.
  if (decoder.state !== 'closed') decoder.close()
}

/**
 * Type and times come from `sample` even when `data` is the alpha block. Both chunks of a picture
 * thus carry the same timestamp, by which their frames are joined, and an alpha block counts as a
 * keyframe exactly when its colour sample does.
 */
const chunkOf = (sample: VideoSample, data: Uint8Array): EncodedVideoChunk =>
  new EncodedVideoChunk({
    type: sample.isKeyframe ? 'key' : 'delta',
    timestamp: unitsToMicroseconds(sample.cts, sample.timescale),
    duration: unitsToMicroseconds(sample.duration, sample.timescale),
    data: data as Uint8Array<ArrayBuffer>,
  })

const configureColour = (
  { video }: VideoAsset,
  configuration: VideoDecoderConfig,
  copyFrame: CopyFrame,
  events: DecoderEvents,
): VideoDecoderHandle => {
  const { avc3Configuration } = video
  const outputOf = createDecodedOutputs(copyFrame, video)
  const decoder = openDecoder(configuration, (frame) => events.output(outputOf(frame)), events)
  return {
    decoders: 1,
    submit(sample, bytes) {
      // With an avc3 configuration the sample is split into NAL units and passed on as Annex B;
      // other samples go in unchanged.
      const data = avc3Configuration
        ? toAnnexB(nalUnitsOfSample(avc3Configuration, bytes, sample.isKeyframe))
        : bytes
      decoder.decode(chunkOf(sample, data))
    },
    flush: () => decoder.flush(),
    close: () => close(decoder),
    get decodeQueueSize() {
      return decoder.decodeQueueSize
    },
    get state() {
      return decoder.state
    },
  }
}

/**
 * Runs two decoders as one: the handle counts as two in the pool, takes both parts of a sample in
 * one `submit`, and gives one output for each joined pair.
 */
const configureWithAlpha = (
  { video }: VideoAsset,
  configuration: VideoDecoderConfig,
  copyFrame: CopyFrame,
  events: DecoderEvents,
): VideoDecoderHandle => {
  const outputOf = createDecodedOutputs(copyFrame, video)
  const pairs = createFramePairs<VideoFrame>((colour, alpha) => {
    events.output(outputOf(colour, alpha))
  })
  const colour = openDecoder(configuration, pairs.takeColour, events)
  let alpha: VideoDecoder
  try {
    const grey = { ...configuration, colorSpace: ALPHA_COLOUR_SPACE }
    alpha = openDecoder(grey, pairs.takeAlpha, events)
  } catch (failure) {
    // No handle is returned when the second decoder fails to open, so nobody else could close the
    // first.
    close(colour)
    throw failure
  }
  return {
    decoders: 2,
    submit(sample, bytes) {
      const block =
        video.planes.kind === 'alpha'
          ? alphaSampleOf(video.planes.samples, sample.sampleNumber)
          : undefined
      // `bytes` begins at whichever part lies first in the source. With colour at offset 5000,
      // size 800, and alpha at 5800, size 200, `start` is 5000 and the parts are bytes 0 to 800
      // and 800 to 1000. Without a block, Infinity leaves the sample's own offset.
      const start = Math.min(sample.offset, block?.offset ?? Infinity)
      const partOf = ({ offset, size }: { offset: number; size: number }): Uint8Array =>
        bytes.subarray(offset - start, offset - start + size)
      const chunk = chunkOf(sample, partOf(sample))
      // Announced before decoding, or the colour frame could be given out without its partner.
      if (block) pairs.expectAlpha(chunk.timestamp)
      colour.decode(chunk)
      if (block) alpha.decode(chunkOf(sample, partOf(block)))
    },
    flush: async () => {
      await Promise.all([colour.flush(), alpha.flush()])
    },
    close() {
      close(colour)
      close(alpha)
      // Closes frames still waiting for a partner, which would otherwise hold on to their memory.
      pairs.close()
    },
    get decodeQueueSize() {
      // The fuller queue counts: with 1 and 3 waiting this is 3, and it is 0 only when both are
      // empty.
      return Math.max(colour.decodeQueueSize, alpha.decodeQueueSize)
    },
    get state() {
      // One closed decoder makes the pair useless, so either one closes the whole handle's state.
      return alpha.state === 'closed' ? 'closed' : colour.state
    },
  }
}

export const configureVideoDecoder: ConfigureVideoDecoder = (
  asset,
  decoding,
  copyFrame,
  events,
  software,
) => {
  requireVideoDecoder()
  const configuration: VideoDecoderConfig = {
    ...videoDecoderConfig(asset, decoding),
    ...(software && { hardwareAcceleration: 'prefer-software' as const }),
  }
  noteCapability(configuration)
  const configure = asset.video.planes.kind === 'alpha' ? configureWithAlpha : configureColour
  const open = (heard: DecoderEvents): VideoDecoderHandle =>
    configure(asset, configuration, copyFrame, heard)
  // `readingPixels` receives the opening function rather than an open handle, so the decoder can
  // be given other events than the caller's.
  return isSoftwareRenderer() ? readingPixels(open, events) : open(events)
}
