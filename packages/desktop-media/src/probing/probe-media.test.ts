import { join } from 'node:path'

import { expect, test } from 'vitest'

import { convertToEngineMp4 } from '../conversion/convert-to-engine-mp4.ts'
import { enginePreparation } from '../conversion/engine-preparation.ts'
import { probeMedia } from './probe-media.ts'
import { resolveFfmpeg, resolveFfprobe } from '../resolve-binaries.ts'
import { ffmpegFixture, videoFixture } from '../testing/media-fixtures.ts'
import { temporaryFolder } from '../testing/temporary-folder.ts'

const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }
const preparationOf = async (path: string) =>
  enginePreparation(await probeMedia({ path, binaries }))

const x264 = (parameters: string, extension = '.mp4') =>
  videoFixture({ extension, seconds: 3, options: ['-x264-params', parameters] })

const cutBetweenKeyframes = async () =>
  ffmpegFixture('.mp4', ['-i', await x264('keyint=30'), ...'-ss 0.5 -c copy -copyinkf'.split(' ')])

test.each([
  ['open groups of pictures', () => x264('open-gop=1:keyint=30')],
  ['open groups in Matroska', () => x264('open-gop=1:keyint=30', '.mkv')],
  ['a picture that is refreshed in strips', () => x264('intra-refresh=1:keyint=30')],
  ['a start between keyframes', cutBetweenKeyframes],
  [
    'VP9 and Opus in Matroska',
    () => videoFixture({ extension: '.mkv', videoCodec: 'libvpx-vp9', audioCodec: 'libopus' }),
  ],
])('%s: encoded anew, and ready then', async (_name, make) => {
  const input = await make()
  const preparation = await preparationOf(input)
  if (preparation.kind !== 'convert') throw new Error('Called ready')
  expect(preparation.conversion.video).toBe('encode')
  const output = join(await temporaryFolder(), 'out.mp4')
  await convertToEngineMp4({ input, output, conversion: preparation.conversion, binaries })
  expect(await preparationOf(output)).toEqual({ kind: 'ready' })
})

test('ordinary keyframes cost no encoding', async () => {
  expect(await preparationOf(await x264('keyint=30'))).toEqual({ kind: 'ready' })
  expect(await preparationOf(await videoFixture({ extension: '.webm' }))).toEqual({ kind: 'ready' })
  expect(await preparationOf(await x264('keyint=30', '.mkv'))).toMatchObject({
    conversion: { video: 'copy' },
  })
})
