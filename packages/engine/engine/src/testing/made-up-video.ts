import { TICKS_PER_SECOND } from '@kavrix/editor-document'

import type { ByteSource } from '../bytes/index.ts'
import type { VideoAsset } from '../containers/index.ts'
import { createSampleColumns } from '../containers/sample-columns.ts'
import { orderVideoSamples, packOrderedVideo } from '../containers/video-order.ts'

/** An opened video without a file, for tests of what happens around a decoder. */

export type MadeUpVideo = {
  key: string
  frames: number
  /** Frames between keyframes. */
  keyframeInterval: number
  /** Every second frame refers to the one after it, as in most H.264 files. */
  isReordered: boolean
  /** Only these frames are shown; the others are decoded on the way. */
  shown?: [from: number, to: number]
  width?: number
  height?: number
  hasAlpha?: boolean
  /** Reads a sample's byte, its number modulo 256. */
  read?: ByteSource['read']
}

const TIMESCALE = 30

/** The place in presentation order of each sample of one closed group. */
const placesOf = (length: number, isReordered: boolean): number[] => {
  const places = Array.from({ length }, (_, place) => place)
  if (isReordered) {
    for (let place = 1; place + 1 < length; place += 2) {
      places[place] = place + 1
      places[place + 1] = place
    }
  }
  return places
}

export const madeUpVideo = (video: MadeUpVideo): VideoAsset => {
  const { key, frames, keyframeInterval, isReordered, width = 1920, height = 1080 } = video
  const [mediaStart, mediaEnd] = video.shown ?? [0, frames]
  const columns = createSampleColumns(frames)
  for (let start = 0; start < frames; start += keyframeInterval) {
    const length = Math.min(keyframeInterval, frames - start)
    placesOf(length, isReordered).forEach((place, index) => {
      columns.add(start + index, 1, start + place, 1, index === 0)
    })
  }
  const samples = columns.finish()
  const ordered = orderVideoSamples(samples, { mediaStart, mediaEnd })
  const ticksOf = (units: number): number => (units * TICKS_PER_SECOND) / TIMESCALE
  return {
    assetId: key,
    key,
    container: 'mp4',
    source: {
      id: key,
      size: frames,
      read: video.read ?? (async ({ offset, length }) => new Uint8Array(length).fill(offset)),
    },
    durationTicks: ticksOf(mediaEnd - mediaStart),
    mediaStartTicks: ticksOf(mediaStart),
    mediaEndTicks: ticksOf(mediaEnd),
    video: {
      codec: 'vp8',
      width,
      height,
      timescale: TIMESCALE,
      decoderConfig: { codec: 'vp8', codedWidth: width, codedHeight: height },
      ...packOrderedVideo(samples, ordered, TIMESCALE),
      offsetTicks: 0,
      reorderDepth: ordered.reorderDepth,
      decoderHold: isReordered ? 1 : 0,
      planes: video.hasAlpha
        ? {
            kind: 'alpha',
            samples: { view: new DataView(new ArrayBuffer(frames * 12)), length: frames },
          }
        : { kind: 'colour' },
    },
  }
}
