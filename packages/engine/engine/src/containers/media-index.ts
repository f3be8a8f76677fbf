import { unitsToTicks } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import type { ByteRange, ByteSource } from '../bytes/index.ts'
import { alphaSampleOf, readAudioSample, readVideoSample, sampleNumberAt } from './sample-tables.ts'
import type {
  AlphaSampleTable,
  AudioSampleTable,
  ByteSpan,
  VideoFrameIndex,
  VideoSample,
  VideoSampleTable,
} from './sample-tables.ts'

export type VideoPlanes = { kind: 'colour' } | { kind: 'alpha'; samples: AlphaSampleTable }

export type VideoTrack = {
  id?: number
  codec: string
  /** Of the upright picture. */
  width: number
  height: number
  timescale: number
  decoderConfig: VideoDecoderConfig
  samples: VideoSampleTable
  frames: VideoFrameIndex
  /** Added to every sample's presentation time to get media time. */
  offsetTicks: Tick
  /** How far a sample's decode position runs ahead of its presentation position at most. */
  reorderDepth: number
  /** Frames that the decoder keeps back before it gives the first one out. */
  decoderHold: number
  planes: VideoPlanes
  /** The configuration record of streams whose decoder takes it in the stream itself. */
  avc3Configuration?: Uint8Array
}

export type AudioTrack = {
  id?: number
  codec: string
  sampleRate: number
  channels: number
  timescale: number
  decoderConfig: AudioDecoderConfig
  samples: AudioSampleTable
  offsetTicks: Tick
}

/** What is known of a media file before a single frame is decoded; shared and never changed. */
export type VideoMediaIndex = {
  container: 'mp4' | 'webm'
  source: ByteSource
  durationTicks: Tick
  mediaStartTicks: Tick
  mediaEndTicks: Tick
  video: VideoTrack
  audio?: AudioTrack
}

export type AudioMediaIndex = {
  container: 'audio'
  source: ByteSource
  durationTicks: Tick
  audio: AudioTrack
}

export type MediaIndex = VideoMediaIndex | AudioMediaIndex

/** One encoded sample with its times on the media's timeline. */
export type TimedSample = ByteSpan & {
  ticks: Tick
  durationTicks: Tick
  isKeyframe: boolean
}

export type AudioSampleTime = { index: number; timestampTicks: Tick; durationTicks: Tick }

const ticksOfSample = ({ video }: VideoMediaIndex, { cts, timescale }: VideoSample): Tick =>
  unitsToTicks(cts, timescale) + video.offsetTicks

/** Frame numbers count from the first frame that is shown. */
export const sampleOfFrame = ({ video }: VideoMediaIndex, frame: number): VideoSample =>
  readVideoSample(video.samples, sampleNumberAt(video.frames, video.frames.first + frame))

export const frameTicks = (index: VideoMediaIndex, frame: number): Tick =>
  ticksOfSample(index, sampleOfFrame(index, frame))

const keyframeOfFrame = (index: VideoMediaIndex, frame: number): number =>
  sampleOfFrame(index, frame).keyframeSampleNumber

/** All samples that must be decoded, in that order, to show these frames. */
export const samplesForFrames = (
  index: VideoMediaIndex,
  first: number,
  last: number,
): TimedSample[] => {
  const { samples, frames } = index.video
  if (first < 0 || last < first || last >= frames.length) {
    throw new RangeError(`Video frames [${first}, ${last}] are not within [0, ${frames.length})`)
  }
  const start = keyframeOfFrame(index, first)
  let end = start
  for (let frame = first; frame <= last; frame += 1) {
    end = Math.max(end, sampleNumberAt(frames, frames.first + frame))
  }
  return Array.from({ length: end - start + 1 }, (_, position) => {
    const sample = readVideoSample(samples, start + position)
    return {
      offset: sample.offset,
      size: sample.size,
      ticks: ticksOfSample(index, sample),
      durationTicks: unitsToTicks(sample.duration, sample.timescale),
      isKeyframe: sample.isKeyframe,
    }
  })
}

export const unitsToMicroseconds = (units: number, timescale: number): number =>
  Math.round((units * 1_000_000) / timescale)

/** The place in the whole presentation order, frames outside the edit included. */
export const frameOfDecoderTimestamp = (
  { video }: VideoMediaIndex,
  microseconds: number,
): number => {
  let low = 0
  let high = video.samples.length - 1
  while (low <= high) {
    const middle = Math.floor((low + high) / 2)
    const { cts, timescale } = readVideoSample(video.samples, sampleNumberAt(video.frames, middle))
    const time = unitsToMicroseconds(cts, timescale)
    if (time === microseconds) return middle
    if (time < microseconds) low = middle + 1
    else high = middle - 1
  }
  throw new Error(`Decoder output timestamp ${microseconds}us matches no video sample`)
}

/** The bytes to fetch for a sample; with an alpha picture, one range that covers both. */
export const sampleReadRange = ({ video }: VideoMediaIndex, sample: VideoSample): ByteRange => {
  const alpha =
    video.planes.kind === 'alpha'
      ? alphaSampleOf(video.planes.samples, sample.sampleNumber)
      : undefined
  if (!alpha) return { offset: sample.offset, length: sample.size }
  const offset = Math.min(sample.offset, alpha.offset)
  const end = Math.max(sample.offset + sample.size, alpha.offset + alpha.size)
  return { offset, length: end - offset }
}

const audioSampleTimeOf = (audio: AudioTrack, sampleNumber: number): AudioSampleTime => {
  const { cts, duration, timescale } = readAudioSample(audio.samples, sampleNumber)
  return {
    index: sampleNumber,
    timestampTicks: unitsToTicks(cts, timescale) + audio.offsetTicks,
    durationTicks: unitsToTicks(duration, timescale),
  }
}

/** The first packet that ends at or after this time; the number of packets when none does. */
export const firstAudioSampleAt = ({ audio }: MediaIndex, ticks: Tick): number => {
  if (!audio) return 0
  const endOf = (sampleNumber: number): Tick => {
    const { cts, duration, timescale } = readAudioSample(audio.samples, sampleNumber)
    return unitsToTicks(cts + duration, timescale) + audio.offsetTicks
  }
  let low = 0
  let high = audio.samples.length
  while (low < high) {
    const middle = Math.floor((low + high) / 2)
    if (endOf(middle) >= ticks) high = middle
    else low = middle + 1
  }
  return low
}

export const audioSampleAt = (
  { audio }: MediaIndex,
  sampleNumber: number,
): AudioSampleTime | undefined =>
  audio && sampleNumber >= 0 && sampleNumber < audio.samples.length
    ? audioSampleTimeOf(audio, sampleNumber)
    : undefined
