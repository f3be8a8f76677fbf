import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { expect, test } from 'vitest'

import { convertToEngineMp4 } from '../conversion/convert-to-engine-mp4.ts'
import { enginePreparation } from '../conversion/engine-preparation.ts'
import { resolveFfmpeg, resolveFfprobe } from '../resolve-binaries.ts'
import { ffmpegFixture, videoFixture } from '../testing/media-fixtures.ts'
import { temporaryFolder } from '../testing/temporary-folder.ts'
import { probeMedia } from './probe-media.ts'
import { hasWebmDocType } from './webm-doc-type.ts'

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
