/*
 * Cuts a generated video in a real browser and checks the length and name of the result.
 */
import type { videoFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'
import { commands } from 'vitest/browser'

import { readBlobDuration } from '../../features/capture/index.ts'
import { cutSegment } from './cut-segment.ts'

/**
 * Gives the untyped browser command the signature of the function imported as a type.
 */
const fixtures = commands as unknown as { videoFixture: typeof videoFixture }

test('the kept stretch has its length and the name of its recording', async () => {
  const url = await fixtures.videoFixture({ extension: '.webm', videoCodec: 'libvpx', seconds: 3 })
  const recording = new File([await (await fetch(url)).blob()], 'recording-1.webm', {
    type: 'video/webm',
  })
  const cut = await cutSegment(recording, { trimStart: 0.5, duration: 1 })
  expect(cut.name).toBe('recording-1.webm')
  // Zero digits accept anything less than 0.5 s off, so the uncut 3 s would fail.
  expect(await readBlobDuration(cut, Number.NaN, 60_000)).toBeCloseTo(1, 0)
})
