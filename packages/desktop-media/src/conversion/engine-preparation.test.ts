/*
 * Feeds hand-written ffprobe answers through the real parser and checks what is decided from them:
 * whether the engine takes a file as it is, or which streams are copied and which encoded. Small
 * format and stream objects are combined by probeOf, so no media file or process is needed. The
 * later tests cover the reason for a refusal, the fallbacks for odd values and the error for
 * output that is no ffprobe answer.
 */
import { expect, test } from 'vitest'

import { parseFfprobeOutput } from '../probing/ffprobe-output.ts'
import { displayedFrameSize } from '../probing/frame-size.ts'
import { UnexpectedToolOutputError } from '../processes/process-errors.ts'
import { enginePreparation } from './engine-preparation.ts'
import { engineSupport } from './engine-support.ts'

/**
 * MP4 and QuickTime share this format name, so the major brand alone tells them apart in these
 * tests.
 */
const MP4 = { format_name: 'mov,mp4,m4a,3gp,3g2,mj2', tags: { major_brand: 'isom' } }
const QUICKTIME = { ...MP4, tags: { major_brand: 'qt  ' } }
const WEBM = { format_name: 'matroska,webm' }

const H264 = { codec_type: 'video', codec_name: 'h264', pix_fmt: 'yuv420p' }
const TEN_BIT = { ...H264, pix_fmt: 'yuv420p10le' }
const VP9 = { codec_type: 'video', codec_name: 'vp9' }
const COVER = { ...H264, codec_name: 'mjpeg', disposition: { attached_pic: 1 } }
/**
 * Differs from COVER by the timed_thumbnails flag alone, yet it counts as a spare track where a
 * plain cover picture does not: the first leads to a conversion, the second stays ready.
 */
const CHAPTER_PICTURES = { ...COVER, disposition: { attached_pic: 1, timed_thumbnails: 1 } }
const AAC = { codec_type: 'audio', codec_name: 'aac', profile: 'LC' }
const HE_AAC = { ...AAC, profile: 'HE-AAC' }
const OPUS = { codec_type: 'audio', codec_name: 'opus' }

/**
 * The trip through JSON drops fields that are undefined, so `pix_fmt: undefined` reaches the
 * parser as a field that was never printed.
 */
const probeOf = (format: object, ...streams: object[]) =>
  parseFfprobeOutput(JSON.stringify({ streams, format }))

test.each([
  ['H.264 and AAC in MP4', MP4, [H264, AAC], 'ready'],
  ['a cover picture before the video', MP4, [COVER, H264, AAC], 'ready'],
  ['sound alone in MP4', MP4, [AAC], 'ready'],
  ['a QuickTime file', QUICKTIME, [H264, AAC], 'copy copy'],
  ['an MP4 without a brand', { format_name: MP4.format_name }, [H264], 'copy copy'],
  ['ten-bit video', MP4, [TEN_BIT, AAC], 'encode copy'],
  ['video of unknown pixels', MP4, [{ ...H264, pix_fmt: undefined }], 'encode copy'],
  ['Opus in MP4', MP4, [H264, OPUS], 'copy encode'],
  ['AAC that is not low-complexity', MP4, [H264, HE_AAC], 'copy encode'],
  ['two sound tracks', MP4, [H264, AAC, AAC], 'copy copy'],
  ['two video tracks', MP4, [H264, H264, AAC], 'copy copy'],
  ['a track of chapter pictures', MP4, [H264, CHAPTER_PICTURES, AAC], 'copy copy'],
  ['VP9 and Opus in WebM', WEBM, [VP9, OPUS], 'ready'],
  ['H.264 in HDR', MP4, [{ ...H264, color_transfer: 'arib-std-b67' }, AAC], 'encode copy'],
  ['VP9 in HDR', WEBM, [{ ...VP9, color_transfer: 'smpte2084' }, OPUS], 'encode encode'],
  ['VP9 and AAC in Matroska', WEBM, [VP9, AAC], 'encode copy'],
  ['an AVI file', { format_name: 'avi' }, [H264, AAC], 'encode encode'],
])('%s', (_name, format, streams, expected) => {
  const preparation = enginePreparation(probeOf(format, ...streams))
  const { video, audio } = preparation.kind === 'convert' ? preparation.conversion : {}
  expect(preparation.kind === 'ready' ? 'ready' : `${video} ${audio}`).toBe(expected)
})

test('the reason names the first thing that the engine cannot take', () => {
  const reasonOf = (format: object, ...streams: object[]) => {
    const support = engineSupport(probeOf(format, ...streams))
    return support.isSupported ? undefined : support.reason
  }
  // All three parts are unfit here, and each following line mends one more, which pins the order
  // of the checks: container, video, sound.
  expect(reasonOf(QUICKTIME, TEN_BIT, OPUS)).toBe('container')
  expect(reasonOf(MP4, TEN_BIT, OPUS)).toBe('video-codec')
  expect(reasonOf(MP4, H264, OPUS)).toBe('audio-codec')
  // A file without streams has nothing to refuse.
  expect(reasonOf(MP4)).toBeUndefined()
})

test('odd and missing values fall back instead of failing the probe', () => {
  // The average rate 0/0 is no number, so the 25/1 of r_frame_rate has to supply the fps.
  const stream = { ...H264, width: 1920, height: 1080, avg_frame_rate: '0/0', r_frame_rate: '25/1' }
  // The rotation is found past an empty side data entry, and its -90 wins over the 180 of the tag.
  const turned = { ...stream, side_data_list: [{}, { rotation: -90 }], tags: { rotate: '180' } }
  const hdr = { color_transfer: 'smpte2084', color_primaries: 'bt709', color_space: 'reserved' }
  const probe = probeOf(
    { ...MP4, duration: 'N/A' },
    { ...turned, ...hdr },
    { ...AAC, sample_rate: '48000' },
  )
  expect(probe.durationSeconds).toBeUndefined()
  expect(probe.video).toMatchObject({ fps: 25, rotationDegrees: -90 })
  // The primaries are kept as given, while the matrix 'reserved' is replaced by bt2020nc.
  expect(probe.video?.hdrColours).toEqual({ primaries: 'bt709', matrix: 'bt2020nc' })
  // A quarter turn swaps the sides, 1920x1080 becoming 1080x1920.
  expect(displayedFrameSize(probe.video!)).toEqual({ width: 1080, height: 1920 })
  expect(probe.audio).toMatchObject({ channels: 0, sampleRate: 48000 })
  // The first video stream counts even when nothing is known of it.
  expect(probeOf(MP4, { codec_type: 'video' }, H264).video).toBeUndefined()
})

// A rate of 1000/1 counts as no average just as 0/0 does, while 30000/1001, about 29.97, is a real
// one. The flag is then undefined, not false, and toBe tells the two apart.
test.each([
  ['0/0', true],
  ['1000/1', true],
  ['30000/1001', undefined],
])('the average rate %s is none: %s', (avg_frame_rate, hasNoAverageRate) => {
  expect(probeOf(WEBM, { ...VP9, avg_frame_rate }).video?.hasNoAverageRate).toBe(hasNoAverageRate)
})

test('output that is no answer names the tool', () => {
  // One text is not JSON, one lacks the expected fields, and one has a width of the wrong type.
  for (const text of ['Invalid data', '{}', '{"streams":[{"width":"wide"}],"format":{}}']) {
    expect(() => parseFfprobeOutput(text)).toThrow(UnexpectedToolOutputError)
  }
  expect(() => parseFfprobeOutput('')).toThrow('ffprobe printed output that could not be read')
})
