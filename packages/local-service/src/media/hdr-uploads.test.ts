import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'

import { ffmpegFixture } from '@kavrix/desktop-media/testing'
import { mediaRecordSchema, signedMediaUrlsSchema } from '@kavrix/service-records'
import { expect, test, vi } from 'vitest'

import { beginUpload, probeAddress } from '../testing/test-media.ts'
import { startTestService } from '../testing/test-service.ts'

const COLOUR = [160, 96, 64]

const filmedInHdr = async (): Promise<Buffer> => {
  const filters = [
    'setparams=color_primaries=bt709:color_trc=bt709:colorspace=gbr:range=pc',
    'zscale=t=linear:npl=203,format=gbrpf32le',
    'zscale=p=bt2020:t=arib-std-b67:m=bt2020nc:r=tv:npl=203,format=yuv420p10le',
  ]
  const picture = 'color=0xa06040:size=64x64:duration=0.2:rate=10,format=gbrp'
  const encoding = ['-c:v', 'libx265', '-x265-params', 'log-level=error:lossless=1']
  const args = ['-f', 'lavfi', '-i', picture, '-vf', filters.join(), ...encoding]
  return readFile(await ffmpegFixture('.mov', args))
}

/** The largest difference from the filmed colour in the first pixel of a picture or video. */
const errorOf = async (url: string): Promise<number> => {
  const output = '-frames:v 1 -f rawvideo -pix_fmt rgb24 -'.split(' ')
  const options = { encoding: 'buffer' } as const
  const args = ['-v', 'error', '-i', url, ...output]
  const { stdout } = await promisify(execFile)('ffmpeg', args, options)
  return Math.max(...COLOUR.map((value, channel) => Math.abs(value - stdout[channel]!)))
}

test('a phone video in HDR gets its poster and its playable form in its own colours', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const upload = await beginUpload(client, await filmedInHdr(), 'phone.mov')
  const { mediaId, posterUrl } = await upload.finish()
  expect(await errorOf(posterUrl!)).toBeLessThanOrEqual(10)
  const url = await vi.waitFor(async () => {
    const { playback } = await client.ask(mediaRecordSchema, 'GET', `media/${mediaId}`)
    return playback?.url ?? expect.fail('The video is still being converted')
  }, 60_000)
  expect(await errorOf(url)).toBeLessThanOrEqual(10)

  // What a document names, as the page has it signed.
  const { url: source } = await client.ask(mediaRecordSchema, 'GET', `media/${mediaId}`)
  const key = `gs:/${new URL(source!).pathname}`
  const signed = await client.ask(signedMediaUrlsSchema, 'POST', 'media/resolve', { keys: [key] })
  expect((await probeAddress(signed[key]!.url))?.isPlayable).toBe(true)
})
