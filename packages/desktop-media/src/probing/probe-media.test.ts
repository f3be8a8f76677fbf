/*
 * Runs real ffmpeg and ffprobe over generated films and checks which preparation enginePreparation
 * derives from the probe. The conversion tests build a film, convert it, and probe the output
 * again, so probing and converting are tested against each other. Other tests expect films with
 * ordinary keyframes to need no encoding, and feed short hand-built headers to hasWebmDocType.
 */
import { execFile } from 'node:child_process'
import { stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { expect, test } from 'vitest'

import { convertToEngineMp4 } from '../conversion/convert-to-engine-mp4.ts'
import { enginePreparation } from '../conversion/engine-preparation.ts'
import { resolveFfmpeg, resolveFfprobe } from '../resolve-binaries.ts'
import { ffmpegFixture, truncatedFixture, videoFixture } from '../testing/media-fixtures.ts'
import { temporaryFolder } from '../testing/temporary-folder.ts'
import { probeMedia } from './probe-media.ts'
import { hasWebmDocType } from './webm-doc-type.ts'

const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }
const preparationOf = async (path: string) =>
  enginePreparation(await probeMedia({ path, binaries }))

const x264 = (parameters: string, extension = '.mp4') =>
  videoFixture({ extension, seconds: 3, options: ['-x264-params', parameters] })

/**
 * Since -ss stands after the input, copying begins half a second in. By default ffmpeg drops
 * copied packets up to the next keyframe; -copyinkf keeps them, so the film opens with frames that
 * have no keyframe before them.
 */
const cutBetweenKeyframes = async () =>
  ffmpegFixture('.mp4', ['-i', await x264('keyint=30'), ...'-ss 0.5 -c copy -copyinkf'.split(' ')])

const twoAtOneTime = async (extension: string) => {
  // Packet 20, counted from 0, takes the display time given to the packet before it. Decode times
  // stay as they were, so only the display times collide. The inner quotes keep the commas of the
  // expression from being read as separators.
  const doubled = "setts=pts='if(eq(N,20),PREV_OUTPTS,PTS)':dts=DTS"
  return ffmpegFixture(extension, ['-i', await x264('keyint=30'), '-c', 'copy', '-bsf:v', doubled])
}

/** The second keyframe comes after 600 frames. */
const rareOpenKeyframes = (extension: string) => {
  const picture = ['-f', 'lavfi', '-i', 'testsrc2=size=64x64:rate=30:duration=21']
  // At 30 frames a second, 21 seconds make 630 frames, just enough to hold a keyframe at frame
  // 600. Without scenecut=0 the encoder could put one earlier.
  const groups = ['-x264-params', 'open-gop=1:keyint=600:min-keyint=600:scenecut=0']
  return ffmpegFixture(extension, [...picture, ...groups])
}

test.each([
  ['open groups of pictures', () => x264('open-gop=1:keyint=30')],
  ['open groups in Matroska', () => x264('open-gop=1:keyint=30', '.mkv')],
  ['a picture that is refreshed in strips', () => x264('intra-refresh=1:keyint=30')],
  ['a start between keyframes', cutBetweenKeyframes],
  ['long open groups of pictures', () => rareOpenKeyframes('.mp4')],
  ['two pictures at one time', () => twoAtOneTime('.mp4')],
  [
    'VP9 and Opus in Matroska',
    () => videoFixture({ extension: '.mkv', videoCodec: 'libvpx-vp9', audioCodec: 'libopus' }),
  ],
])('%s: encoded anew, and ready then', async (_name, make) => {
  const input = await make()
  const preparation = await preparationOf(input)
  // Fails the test for a film that counts as ready, and narrows the type so that conversion can be
  // read below.
  if (preparation.kind !== 'convert') throw new Error('Called ready')
  expect(preparation.conversion.video).toBe('encode')
  const output = join(await temporaryFolder(), 'out.mp4')
  await convertToEngineMp4({ input, output, conversion: preparation.conversion, binaries })
  // The output goes through the same probe as the input. Were it not ready, the conversion would
  // have left a reason to convert in place.
  expect(await preparationOf(output)).toEqual({ kind: 'ready' })
})

test.each([
  ['long open groups of pictures', () => rareOpenKeyframes('.mkv')],
  ['two pictures at one time', () => twoAtOneTime('.mkv')],
])('%s in Matroska: encoded once the copy shows them', async (_name, make) => {
  const output = join(await temporaryFolder(), 'out.mp4')
  // The copy is asked for here and not taken from a probe: for Matroska the probe reads no frame
  // table, so it sets no hasEqualTimes. The same films as MP4 must be encoded in the test above,
  // so a mere copy would not come out ready.
  const conversion = { video: 'copy', audio: 'copy' } as const
  await convertToEngineMp4({ input: await make(), output, conversion, binaries })
  expect(await preparationOf(output)).toEqual({ kind: 'ready' })
})

test.each(['.webm', '.mp4'])(
  'a %s file whose times begin late begins at 0 then',
  async (extension) => {
    const file = await videoFixture({ extension, seconds: 2 })
    const delayed = (seconds: number) =>
      ffmpegFixture(extension, ['-i', file, '-c', 'copy', '-output_ts_offset', String(seconds)])
    // A delay of 0.1 seconds is still ready as it is; the 100 seconds below are not.
    expect(await preparationOf(await delayed(0.1))).toEqual({ kind: 'ready' })
    const input = await delayed(100)
    const preparation = await preparationOf(input)
    if (preparation.kind !== 'convert') throw new Error('Called ready')
    const output = join(await temporaryFolder(), 'out.mp4')
    await convertToEngineMp4({ input, output, conversion: preparation.conversion, binaries })
    const { startSeconds, durationSeconds } = await probeMedia({ path: output, binaries })
    // One digit allows a start less than 0.05 seconds from 0, and no digits a length less than 0.5
    // seconds from 2. A delay that was kept would show in the first.
    expect(startSeconds).toBeCloseTo(0, 1)
    expect(durationSeconds).toBeCloseTo(2, 0)
  },
)

test.each(['.mp4', '.mov'])(
  'a cut-off %s file ends with its last whole frame',
  async (extension) => {
    // Puts the tables ahead of the frames. With the tables at the end, cutting the file to 60
    // percent would remove them, and no frame could be found.
    const options = ['-movflags', '+faststart']
    const whole = await videoFixture({ extension, seconds: 3, options })
    const input = await truncatedFixture(whole, Math.round((await stat(whole)).size * 0.6))
    const preparation = await preparationOf(input)
    if (preparation.kind !== 'convert') throw new Error('Called ready')
    expect(preparation.conversion).toEqual({ video: 'copy', audio: 'copy' })
    const output = join(await temporaryFolder(), 'out.mp4')
    await convertToEngineMp4({ input, output, conversion: preparation.conversion, binaries })
    expect(await preparationOf(output)).toEqual({ kind: 'ready' })
    const decoding = ['-v', 'error', '-i', output, '-f', 'null', '-']
    // Decodes the whole output and throws the pictures away. At this log level a frame that was
    // cut in half would leave a message.
    expect((await promisify(execFile)(binaries.ffmpeg, decoding)).stderr).toBe('')
  },
)

test('ordinary keyframes cost no encoding', async () => {
  expect(await preparationOf(await x264('keyint=30'))).toEqual({ kind: 'ready' })
  expect(await preparationOf(await videoFixture({ extension: '.webm' }))).toEqual({ kind: 'ready' })
  // Matroska still needs a new container, but its video is copied.
  expect(await preparationOf(await x264('keyint=30', '.mkv'))).toMatchObject({
    conversion: { video: 'copy' },
  })
})

// The leading byte of each type holds its size. 0x84 gives 4 bytes; 0x86 gives 6, whose two
// closing zeros are dropped before the comparison; 0x85 gives 5, so the x counts. 0x40 is below
// 0x80 and is refused.
test.each([
  ['webm', '847765626d', true],
  ['webm, padded', '867765626d0000', true],
  ['webmx', '857765626d78', false],
  ['webm with a size that the engine does not read', '40047765626d', false],
])('a type of %s', async (_name, type, isWebm) => {
  const path = join(await temporaryFolder(), 'film.webm')
  await writeFile(path, Buffer.from(`1a45dfa39f428681014282${type}42878102`, 'hex'))
  expect(await hasWebmDocType(path)).toBe(isWebm)
})
