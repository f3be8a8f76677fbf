/*
 * Runs the real ffmpeg and ffprobe on footage like that of phones, and judges the results by
 * decoded pixels and samples. The HDR test films stripes of known colours, makes both a converted
 * file and an upload copy, and compares the middle of each stripe with the colour it began as. The
 * other test measures how much sound is left after a conversion.
 */
import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { expect, test } from 'vitest'

import { probeMedia } from '../probing/probe-media.ts'
import { resolveFfmpeg, resolveFfprobe } from '../resolve-binaries.ts'
import { ffmpegFixture, oldPhoneFixture } from '../testing/media-fixtures.ts'
import { temporaryFolder } from '../testing/temporary-folder.ts'
import { makeUploadCopy } from '../upload-copy/make-upload-copy.ts'
import { convertToEngineMp4 } from './convert-to-engine-mp4.ts'
import { enginePreparation } from './engine-preparation.ts'

const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }

/**
 * The options are split at single spaces, so none of them may contain one. The final '-' sends the
 * result to stdout, where more than 64 MiB (2 ** 26 bytes) makes the call fail.
 */
const decode = async (path: string, output: string): Promise<Buffer> => {
  const args = ['-v', 'error', '-i', path, ...output.split(' '), '-']
  const options = { encoding: 'buffer', maxBuffer: 2 ** 26 } as const
  return (await promisify(execFile)(binaries.ffmpeg, args, options)).stdout
}

const COLOURS = ['202020', '606060', 'a0a0a0', 'a02020', '20a020', '2020a0', 'a0a020', 'a06040']
const STRIPE = 64

/** Stripes as a phone films them in HDR: white is a white page, and leaves room for what shines. */
const hdrFixture = (transfer: string, primaries: string, matrix: string): Promise<string> => {
  // Each colour is an input of its own, 64x64 pixels and two frames long (0.2 seconds at 10 per
  // second); hstack then sets the eight side by side as 512x64.
  const inputs = COLOURS.flatMap((colour) => {
    const stripe = `color=0x${colour}:size=${STRIPE}x${STRIPE}:duration=0.2:rate=10,format=gbrp`
    return ['-f', 'lavfi', '-i', stripe]
  })
  // The order matters: the stripes are labelled as BT.709, turned into linear light, and only then
  // given the HDR transfer and the BT.2020 colours. The last setparams changes labels, not pixels,
  // so a file can hold BT.2020 colours and call them unknown.
  const filters = [
    `hstack=${COLOURS.length}`,
    'setparams=color_primaries=bt709:color_trc=bt709:colorspace=gbr:range=pc',
    'zscale=t=linear:npl=203,format=gbrpf32le',
    `zscale=p=bt2020:t=${transfer}:m=bt2020nc:r=tv:npl=203,format=yuv420p10le`,
    `setparams=color_primaries=${primaries}:colorspace=${matrix}`,
  ]
  // Lossless, so that the encoding of the fixture adds no colour error of its own.
  const encoding = ['-c:v', 'libx265', '-x265-params', 'log-level=error:lossless=1']
  return ffmpegFixture('.mov', [...inputs, '-filter_complex', filters.join(), ...encoding])
}

const stripesOf = async (path: string): Promise<number[][]> => {
  // Names the matrix and range outright, so that reading the pixels does not depend on the labels
  // of the file.
  const matrix = 'scale=in_color_matrix=bt709:in_range=tv'
  const pixels = await decode(path, `-vf ${matrix} -frames:v 1 -f rawvideo -pix_fmt rgb24`)
  // Skips 32 rows of 512 pixels, 16384 in all, to reach the middle row. Stripe 1 is then read at
  // (16384 + 64 + 32) * 3 = byte 49440, its centre, away from edges that blur in encoding. This
  // holds only while the picture stays 512 wide.
  const line = COLOURS.length * STRIPE * (STRIPE / 2)
  return COLOURS.map((_, stripe) => {
    const at = (line + stripe * STRIPE + STRIPE / 2) * 3
    return [...pixels.subarray(at, at + 3)]
  })
}

test.each([
  ['smpte2084', 'bt2020', 'bt2020nc'],
  // It says nothing else of its colours.
  ['arib-std-b67', 'unknown', 'unknown'],
])(
  'a phone video in HDR (%s) keeps its colours, and so does its upload copy',
  async (transfer, primaries, matrix) => {
    const input = await hdrFixture(transfer, primaries, matrix)
    const folder = await temporaryFolder()
    const probe = await probeMedia({ path: input, binaries })
    const preparation = enginePreparation(probe)
    // Returning here also narrows the type, so that the conversion can be read below.
    if (preparation.kind === 'ready') return expect.fail('The engine cannot decode the file')
    const [converted, copy] = [join(folder, 'converted.mp4'), join(folder, 'copy.mp4')]
    const { conversion } = preparation
    await convertToEngineMp4({ input, output: converted, conversion, binaries })
    const { video, durationSeconds } = probe
    await makeUploadCopy({ input, output: copy, video: video!, durationSeconds, binaries })
    for (const path of [converted, copy]) {
      for (const [index, stripe] of (await stripesOf(path)).entries()) {
        // Two hex digits make one channel: 'a06040' is 160, 96, 64. Each channel may be off by 10
        // of 255.
        const filmed = Buffer.from(COLOURS[index]!, 'hex')
        const errors = stripe.map((value, channel) => Math.abs(value - filmed[channel]!))
        expect(Math.max(...errors), `${COLOURS[index]} became ${stripe}`).toBeLessThanOrEqual(10)
      }
      expect((await probeMedia({ path, binaries })).video).not.toHaveProperty('hdrColours')
    }
  },
)

test('an old phone video keeps all its sound', async () => {
  const input = await oldPhoneFixture(5)
  const output = join(await temporaryFolder(), 'converted.mp4')
  const conversion = { video: 'encode', audio: 'encode' } as const
  await convertToEngineMp4({ input, output, conversion, binaries })
  // A sample takes two bytes, and no channel count is asked for, so the sum holds for sound of one
  // channel: 5 seconds are 40000 samples.
  const samples = (await decode(output, '-vn -ar 8000 -f s16le')).length / 2
  expect(samples / 8000).toBeCloseTo(5, 0)
  // toBeCloseTo with 0 digits accepts anything within half a second; this line narrows the loss to
  // a tenth.
  expect(samples / 8000).toBeGreaterThan(4.9)
})
