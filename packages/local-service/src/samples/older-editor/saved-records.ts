/*
 * Small builders for the parts of an older-editor document: rows, boxes, spans, effects, tracks,
 * video cuts and the document around them. Times are in seconds, and maps are saved as lists of
 * key and value pairs. Clips refer to media by id, and the document's library lists the media
 * under the same ids.
 */
import type { StoredMedia } from '../../media/media-record.ts'

export const DISPLAY = { width: 1080, height: 1920 }

/** What the sample projects are made of. */
export type Material = {
  video: StoredMedia
  photo: StoredMedia
  staticUrlOf: (path: string) => string
}

type Pair = [number, number]

export const pairsOf = (record: object): [string, unknown][] => Object.entries(record)

/**
 * Colours are numbered from 1: two colours become [1, first] and [2, second].
 */
export const paletteOf = (id: string, colors: string[]) => ({
  id,
  colors: colors.map((color, index) => [index + 1, color]),
})

export const rowOf = (id: string, clips: object[], fields: object = {}) => ({
  id,
  clips,
  ...fields,
})

export const boxOf = ([width, height]: Pair, position: Pair, scale = 1) => ({
  width,
  height,
  position,
  scale: [scale, scale],
})

/**
 * Takes the end, not the length: 1 and 4.5 give a duration of 3.5.
 */
export const spanOf = (startTime: number, end: number) => ({ startTime, duration: end - startTime })

export const effectOf = (id: string, effectId: string, uniforms: object) => ({
  id,
  effectId,
  properties: pairsOf(uniforms),
})

export const trackOf = (property: string, keys: [time: number, value: number][]) => ({
  property,
  type: 'number',
  keyframes: keys.map(([time, value]) => ({
    time,
    value,
    handleOut: { time: 0.4, value: 0 },
    handleIn: { time: 0.6, value: 1 },
  })),
})

type Stretch = { at: number; source: Pair; speed?: number }

/** A saved video lasts as long as its whole medium plays; the trims choose the stretch. */
export function cutOf(
  id: string,
  video: StoredMedia,
  { at, source: [from, to], speed = 1 }: Stretch,
) {
  const seconds = video.durationMs! / 1_000
  const { width, height } = video
  // Start plus left trim comes back to the wanted time. For 30 seconds of video, at 5, source 10
  // to 18 and speed 2 give start 0, duration 15, left trim 5 and right trim 6, so it shows from 5
  // to 9. The start is negative when the skipped part is longer than the time before the cut.
  return {
    id,
    type: 'video',
    mediaDataId: video.mediaId,
    startTime: at - from / speed,
    duration: seconds / speed,
    leftTrim: from / speed,
    rightTrim: (seconds - to) / speed,
    playbackSpeed: speed,
    style: boxOf(
      [width!, height!],
      [DISPLAY.width / 2, DISPLAY.height / 2],
      DISPLAY.width / width!,
    ),
  }
}

/**
 * The layers need a row with the id 'main', since the custom data names it as the main layer. The
 * media must include whatever the clips refer to by id.
 */
export function savedProjectOf(layers: object[], media: StoredMedia[], customData: object = {}) {
  return {
    display: { ...DISPLAY, backgroundColor: '#000000' },
    customData: pairsOf({ specialLayers: { mainLayerId: 'main' }, ...customData }),
    timeline: { fps: 30, layers },
    library: {
      media: media.map(({ mediaId, contentType, fileName, contentHash, source }) => ({
        id: mediaId,
        type: contentType,
        filename: fileName,
        hash: contentHash,
        permanentUrl: `gs://${source}`,
      })),
    },
  }
}
