/*
 * Wraps a media index as a source of encoded audio packets, addressed by their place in the track.
 * `openAudioAsset` opens an audio file and checks that the platform can decode it, while
 * `audioSourceOfIndex` takes an index that is already open. Packets come out in two ways:
 * `requestSamples` works on a runtime the caller owns, and `readSamples` makes one of its own and
 * resolves when the whole range is there. Failed and cancelled reads are returned as values rather
 * than thrown.
 */
import type { Tick } from '@kavrix/editor-document'

import { createRangeRuntime, disposeRangeRuntime, readRange } from '../../bytes/index.ts'
import type { ByteSource, Due, RangeRuntime } from '../../bytes/index.ts'
import { settleWithSignal } from '../../tasks/index.ts'
import { audioSamplesBetween, groupSampleReads, requestAudioSamples } from '../audio-reads.ts'
import type { AudioChunk, RequestedSamples } from '../audio-reads.ts'
import { audioSampleAt, firstAudioSampleAt } from '../media-index.ts'
import type { AudioSampleTime, AudioTrack, MediaIndex } from '../media-index.ts'
import { openMediaIndex } from '../open-media-index.ts'
import type { OpenRequest } from '../open-media-index.ts'
import { AudioUndecodableError } from './audio-undecodable-error.ts'

/**
 * Exactly one of the three fields is set; the others are typed as undefined so that testing one
 * narrows the rest.
 */
export type ReadSamples =
  | { chunks: AudioChunk[]; error?: undefined; cancelled?: undefined }
  | { error: Error; chunks?: undefined; cancelled?: undefined }
  | { cancelled: true; chunks?: undefined; error?: undefined }

/** The sound of one file as the audio engine reads it: encoded packets by their place. */
export type AudioSampleSource = {
  id: string
  /** Two sources of one version hold the same bytes. */
  version: string
  durationTicks: Tick
  sampleRate: number
  channels: number
  decoderConfig: AudioDecoderConfig
  firstSampleAtTicks(ticks: Tick): number
  sampleAt(index: number): AudioSampleTime | undefined
  requestSamples(
    runtime: RangeRuntime,
    start: number,
    end: number,
    now: number,
    due?: Due,
  ): RequestedSamples
  readSamples(start: number, end: number, options?: { signal?: AbortSignal }): Promise<ReadSamples>
}

const readSamples = async (
  index: MediaIndex,
  start: number,
  end: number,
  signal?: AbortSignal,
): Promise<ReadSamples> => {
  if (signal?.aborted) return { cancelled: true }
  // `chunks` is called only after the loop, since it gets no bytes as an argument and relies on
  // those put into `ranges`.
  const { ranges, chunks } = groupSampleReads(audioSamplesBetween(index, start, end))
  const runtime = createRangeRuntime()
  try {
    for (const range of ranges) {
      const { offset, length } = range
      const read = readRange(runtime, index.source, { offset, length })
      // Ranges are read one after another, so an abort or error leaves the later ones unread, and
      // packets already fetched are dropped.
      const settled = await settleWithSignal(read, signal)
      if (settled.aborted) return { cancelled: true }
      if (settled.error) return { error: settled.error }
      range.bytes = settled.value
    }
    // The offset is the shift that indexing applied to the timestamps; without a track it counts
    // as 0.
    return { chunks: chunks(index.audio?.offsetTicks ?? 0) }
  } finally {
    // Runs on success, error and cancellation alike, as this runtime belongs to the one call.
    disposeRangeRuntime(runtime)
  }
}

const createAudioSampleSource = (
  { assetId, index, audio }: { assetId: string; index: MediaIndex; audio: AudioTrack },
  version: string,
): AudioSampleSource => ({
  id: assetId,
  version,
  durationTicks: soundEndOf(index, audio),
  sampleRate: audio.sampleRate,
  channels: audio.channels,
  decoderConfig: audio.decoderConfig,
  firstSampleAtTicks: (ticks) => firstAudioSampleAt(index, ticks),
  sampleAt: (place) => audioSampleAt(index, place),
  requestSamples: (runtime, start, end, now, due) =>
    requestAudioSamples(index, runtime, start, end, now, due),
  readSamples: (start, end, { signal } = {}) => readSamples(index, start, end, signal),
})

/** A video's sound ends with its last packet, be that before or after the last picture. */
const soundEndOf = (index: MediaIndex, audio: AudioTrack): Tick => {
  if (index.container === 'audio') return index.durationTicks
  const last = audioSampleAt(index, audio.samples.length - 1)
  // With a last packet at tick 900 that lasts 30, the sound ends at 930; if the media ends at 920,
  // the result is 920. A track with no packets ends at 0.
  const end = last ? last.timestampTicks + last.durationTicks : 0
  // The packets may go on where the file's edit has ended.
  return Math.min(index.mediaEndTicks, end)
}

/**
 * Built from id and size, without reading any content.
 */
const versionOf = ({ id, size }: ByteSource): string => `${id}:${size ?? 'unknown'}`

/** The sound of a video, or of an audio file that was opened as an index. */
export const audioSourceOfIndex = (
  index: MediaIndex,
  assetId = index.source.id,
): AudioSampleSource | undefined => {
  // Gives undefined for a video without sound. Whether the codec can be decoded is not asked here.
  const { audio, source } = index
  return audio && createAudioSampleSource({ assetId, index, audio }, versionOf(source))
}

export const openAudioAsset = async ({
  assetId,
  ...request
}: OpenRequest & { assetId: string }): Promise<AudioSampleSource> => {
  // Checked before the file is opened, so nothing is read where decoding is impossible.
  if (typeof AudioDecoder === 'undefined') {
    throw new AudioUndecodableError(assetId, 'no-audio-decoder')
  }
  const index = await openMediaIndex(request, 'audio')
  if (index.container !== 'audio') {
    throw new Error(`Media ${request.key} was opened as a video, not an audio file`)
  }
  const { audio, source } = index
  // The index supplies the exact decoder configuration, so this question has to wait until the
  // file is open.
  const { supported } = await AudioDecoder.isConfigSupported(audio.decoderConfig)
  if (!supported) throw new AudioUndecodableError(assetId, 'unsupported-codec', audio.codec)
  return createAudioSampleSource({ assetId, index, audio }, versionOf(source))
}
