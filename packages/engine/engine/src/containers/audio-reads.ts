import { unitsToTicks } from '@kavrix/editor-document'
import type { Tick } from '@kavrix/editor-document'

import { demandRange, joinBytes } from '../bytes/index.ts'
import type { ByteRange, Due, RangeReadError, RangeRuntime } from '../bytes/index.ts'
import type { AudioSampleTime, MediaIndex } from './media-index.ts'
import { readAudioSample } from './sample-tables.ts'
import type { AudioSample } from './sample-tables.ts'

export type AudioChunk = { sample: AudioSampleTime; data: Uint8Array }

export type SampleRange = ByteRange & {
  /** Where each of the range's segments begins inside it, with its sample. */
  segments: { sample: AudioSample; start: number; size: number }[]
  /** Filled by whoever reads the range. */
  bytes?: Uint8Array
}

export type SampleReads = {
  ranges: SampleRange[]
  /** Cuts the samples back out of the ranges, once all have their bytes. */
  chunks(offsetTicks: Tick): AudioChunk[]
}

/** One range for all segments that touch, in the given order. */
export const groupSampleReads = (samples: readonly AudioSample[]): SampleReads => {
  const ranges: SampleRange[] = []
  for (const sample of samples) {
    for (const { offset, size } of sample.segments) {
      const last = ranges.at(-1)
      if (last && last.offset + last.length === offset) {
        last.segments.push({ sample, start: last.length, size })
        last.length += size
      } else {
        ranges.push({ offset, length: size, segments: [{ sample, start: 0, size }] })
      }
    }
  }

  const piecesOf = (): Map<AudioSample, Uint8Array[]> => {
    const pieces = new Map<AudioSample, Uint8Array[]>()
    for (const { bytes, segments } of ranges) {
      for (const { sample, start, size } of segments) {
        const piece = bytes!.subarray(start, start + size)
        pieces.set(sample, [...(pieces.get(sample) ?? []), piece])
      }
    }
    return pieces
  }

  return {
    ranges,
    chunks(offsetTicks) {
      const pieces = piecesOf()
      return samples.map((sample) => ({
        sample: {
          index: sample.sampleNumber,
          timestampTicks: unitsToTicks(sample.cts, sample.timescale) + offsetTicks,
          durationTicks: unitsToTicks(sample.duration, sample.timescale),
        },
        data: joinBytes(pieces.get(sample)!),
      }))
    },
  }
}

/** The packets from one place up to another, kept inside the table. */
export const audioSamplesBetween = (
  { audio }: MediaIndex,
  from: number,
  to: number,
): AudioSample[] => {
  if (!audio) return []
  const { length } = audio.samples
  const start = Math.min(length, Math.max(0, Math.floor(from)))
  const end = Math.min(length, Math.max(start, Math.floor(to)))
  return Array.from({ length: end - start }, (_, place) =>
    readAudioSample(audio.samples, start + place),
  )
}

export type RequestedSamples = { chunks?: AudioChunk[]; error?: RangeReadError }

/** Demands the packets' bytes; gives neither chunks nor an error while some are on their way. */
export const requestAudioSamples = (
  index: MediaIndex,
  reads: RangeRuntime,
  from: number,
  to: number,
  now: number,
  due?: Due,
): RequestedSamples => {
  const { ranges, chunks } = groupSampleReads(audioSamplesBetween(index, from, to))
  let error: RangeReadError | undefined
  for (const range of ranges) {
    const { offset, length } = range
    const status = demandRange(reads, index.source, { offset, length }, now, due)
    range.bytes = status.bytes
    error ??= status.error
  }
  if (ranges.every(({ bytes }) => bytes)) return { chunks: chunks(index.audio?.offsetTicks ?? 0) }
  return { error }
}
