/*
 * Turns the JSON that yt-dlp prints for a finished download into a path plus an `info` object with
 * the app's own field names. The schemas check and rename in one go, and the exported types are
 * derived from their output, so a change to a transform changes the types too.
 */
import { z } from 'zod'

import { parseToolJson } from '../processes/tool-json.ts'

/**
 * Only null and undefined become undefined; 0 and an empty string stay.
 */
const absentWhenNull = <Value>(value: Value | null | undefined): Value | undefined =>
  value ?? undefined

const textSchema = z.string().nullish().transform(absentWhenNull)
const numberSchema = z.number().nullish().transform(absentWhenNull)
/**
 * yt-dlp writes `none` for a track the format lacks, so a sound-only format ends up with no
 * `videoCodec`.
 */
const codecSchema = textSchema.transform((codec) => (codec === 'none' ? undefined : codec))

const formatSchema = z
  .object({
    format_id: z.string(),
    ext: z.string(),
    width: numberSchema,
    height: numberSchema,
    fps: numberSchema,
    vcodec: codecSchema,
    acodec: codecSchema,
    filesize: numberSchema,
    filesize_approx: numberSchema,
  })
  .transform((format) => ({
    id: format.format_id,
    ext: format.ext,
    width: format.width,
    height: format.height,
    fps: format.fps,
    videoCodec: format.vcodec,
    audioCodec: format.acodec,
    sizeBytes: format.filesize ?? format.filesize_approx,
  }))

/**
 * `isPrivate` has three states: undefined when the availability is unknown, otherwise true for
 * `private` alone. Missing formats become an empty list.
 */
const finishedSchema = z
  .object({
    filepath: z.string(),
    id: z.string(),
    title: z.string(),
    duration: numberSchema,
    uploader: textSchema,
    thumbnail: textSchema,
    availability: textSchema,
    formats: z
      .array(formatSchema)
      .nullish()
      .transform((formats) => formats ?? []),
  })
  .transform(({ filepath, duration, thumbnail, availability, ...info }) => ({
    path: filepath,
    info: {
      ...info,
      durationSeconds: duration,
      thumbnailUrl: thumbnail,
      isPrivate: availability === undefined ? undefined : availability === 'private',
    },
  }))

export type DownloadedLinkedVideo = z.output<typeof finishedSchema>
export type LinkedVideoInfo = DownloadedLinkedVideo['info']

/** Reads what yt-dlp prints about a file once it lies at its final place. */
export const parseLinkedVideoInfo = (json: string): DownloadedLinkedVideo =>
  parseToolJson('yt-dlp', json, finishedSchema)
