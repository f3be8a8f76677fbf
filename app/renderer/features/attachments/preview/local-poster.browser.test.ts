import { expect, test } from 'vitest'

import { fixtures } from '../../../testing/media-fixtures.ts'
import { readLocalPoster } from './local-poster.ts'

const { signal } = new AbortController()

async function mediaOf(width: number, height: number) {
  const url = new URL(await fixtures.videoFixture({ width, height, seconds: 3 }), location.href)
    .href
  return { url, sizeBytes: (await (await fetch(url)).blob()).size }
}

/** Takes chunks and never answers. */
class SilentDecoder extends VideoDecoder {
  override decode(): void {}
  override flush = () => new Promise<void>(() => {})
}

test.each([
  [320, 180, 168, 95],
  [90, 160, 90, 160],
])('a video of %i x %i gets a poster of %i x %i', async (width, height, ...size) => {
  const { posterUrl, durationSeconds } = await readLocalPoster(await mediaOf(width, height), {
    signal,
  })
  const poster = Object.assign(new Image(), { src: posterUrl })
  await poster.decode()
  expect([poster.width, poster.height]).toEqual(size)
  expect(durationSeconds).toBeCloseTo(3, 0)
})

test('a stalled decoder is tried again in software; after that the video is ready without a poster', async () => {
  const tried: unknown[] = []
  const createDecoder = (init: VideoDecoderInit) =>
    Object.assign(new SilentDecoder(init), {
      configure: (config: VideoDecoderConfig) => void tried.push(config.hardwareAcceleration),
    })
  const media = await mediaOf(320, 180)
  const preview = await readLocalPoster(media, { signal, createDecoder, stallLimitMs: 1 })
  expect(preview).toEqual({
    durationSeconds: expect.closeTo(3, 0),
    posterUrl: null,
    missingPosterCode: 'decoder-stalled',
  })
  expect(tried).toEqual(['no-preference', 'prefer-software'])
  expect(await readLocalPoster(media, { signal, createDecoder, readLimitMs: 1 })).toMatchObject({
    missingPosterCode: 'preview-timed-out',
  })
})
