import { readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { expect, test } from 'vitest'

import { convertToEngineMp4 } from '../conversion/convert-to-engine-mp4.ts'
import { probeMedia } from '../probing/probe-media.ts'
import { resolveFfmpeg, resolveFfprobe } from '../resolve-binaries.ts'
import { ffmpegFixture, unratedFixture, videoFixture } from '../testing/media-fixtures.ts'
import { temporaryFolder } from '../testing/temporary-folder.ts'
import { makeUploadCopy } from './make-upload-copy.ts'
import { isUploadCopyCurrent, uploadCopyFrameSize } from './upload-copy-frame-size.ts'

const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }

test.each([
  [1920, 1080, 1280, 720],
  [1080, 1920, 720, 1280],
  [1440, 1080, 960, 720],
  [1000, 1000, 720, 720],
  [1001, 701, 1000, 700],
  [2000, 999, 1442, 720],
  [1, 1, 2, 2],
])('a copy of %i x %i is %i x %i', (width, height, copyWidth, copyHeight) => {
  const size = uploadCopyFrameSize({ width, height })
  expect(size).toEqual({ width: copyWidth, height: copyHeight })
})

test('a copy made for another size serves only when the source is small enough', () => {
  const original = { width: 854, height: 480 }
  expect(isUploadCopyCurrent({ madeForShortSide: null, original })).toBe(false)
  expect(isUploadCopyCurrent({ madeForShortSide: 480, original })).toBe(true)
  expect(isUploadCopyCurrent({ madeForShortSide: 360, original })).toBe(false)
  const large = { width: 1920, height: 1080 }
  expect(isUploadCopyCurrent({ madeForShortSide: 1080, original: large })).toBe(false)
})

test('a turned phone video becomes an upright copy', async () => {
  const input = await videoFixture({ width: 1920, height: 1080, rotation: 90, seconds: 0.5 })
  const { video, durationSeconds } = await probeMedia({ path: input, binaries })
  const output = join(await temporaryFolder(), 'copy.mp4')
  const fractions: number[] = []
  const copy = await makeUploadCopy({
    input,
    output,
    video: video!,
    durationSeconds,
    binaries,
    onProgress: ({ fraction }) => fractions.push(fraction),
  })
  expect(copy).toMatchObject({ path: output, width: 720, height: 1280, fps: 30 })
  expect((await probeMedia({ path: output, binaries })).video?.rotationDegrees).toBe(0)
  expect(fractions.at(-1)).toBe(1)
})

test('a live recording with uneven frame times is copied and converted frame for frame', async () => {
  const uneven = "testsrc2=s=160x90:r=20:d=2,settb=1/1000,setpts='N*50+mod(N*N*7,23)'"
  const timing = ['-fps_mode', 'passthrough', '-enc_time_base', '1:1000', '-live', '1']
  const rated = await ffmpegFixture('.webm', ['-f', 'lavfi', '-i', uneven, ...timing])
  const input = await unratedFixture(rated)
  const { video, durationSeconds } = await probeMedia({ path: input, binaries })
  expect(video).toMatchObject({ hasNoAverageRate: true })
  const output = join(await temporaryFolder(), 'copy.mp4')
  const copy = await makeUploadCopy({ input, output, video: video!, durationSeconds, binaries })
  expect(copy.durationSeconds).toBeCloseTo(2, 0)
  expect(Math.abs(copy.fps - 20)).toBeLessThan(2)

  const conversion = { video: 'encode', audio: 'copy' } as const
  await convertToEngineMp4({ input, output, conversion, binaries })
  const converted = await probeMedia({ path: output, binaries })
  expect(Math.abs(converted.video!.fps! - 20)).toBeLessThan(2)
})

test('a copy that is cancelled or fails leaves nothing behind', async () => {
  const folder = await temporaryFolder()
  const path = await videoFixture()
  const { video, durationSeconds } = await probeMedia({ path, binaries })
  const control = new AbortController()
  const request = {
    input: path,
    output: join(folder, 'copy.mp4'),
    video: video!,
    durationSeconds,
    binaries,
    signal: control.signal,
    onProgress: () => control.abort(),
  }
  await expect(makeUploadCopy(request)).rejects.toMatchObject({ code: 'cancelled' })
  expect(await readdir(folder)).toEqual([])

  const text = join(folder, 'text.mp4')
  await writeFile(text, 'no video')
  const broken = makeUploadCopy({ ...request, input: text, signal: undefined })
  await expect(broken).rejects.toMatchObject({ code: 'transcode-failed' })
  const withoutTool = { ...request, signal: undefined, binaries: { ...binaries, ffmpeg: '/none' } }
  await expect(makeUploadCopy(withoutTool)).rejects.toMatchObject({ code: 'ffmpeg-missing' })
  expect(await readdir(folder)).toEqual(['text.mp4'])
})
