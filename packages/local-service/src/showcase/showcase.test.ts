import { expect, test } from 'vitest'

import { createMediaTools } from '../media/media-tools.ts'
import { startTestService } from '../testing/test-service.ts'

test('demos and style samples are drawn when asked for, and nothing else is', async () => {
  await using service = await startTestService()
  const { probe } = createMediaTools(new AbortController().signal)
  const factsOf = (path: string) =>
    probe(service.address + path, ['-protocol_whitelist', 'http,tcp'])

  expect(await factsOf('/demos_v2/light/gaming-source.jpg')).toMatchObject({
    width: 640,
    height: 360,
  })
  expect(await factsOf('/demos_v2/light/podcast-4.jpg')).toMatchObject({
    width: 540,
    height: 960,
  })
  expect(await factsOf('/assistant/edit-styles/talking-head-v2/bold.mp4')).toMatchObject({
    durationMs: 9_000,
    fps: 25,
    isPlayable: true,
  })
  expect((await fetch(`${service.address}/demos_v2/light/podcast-5.mp4`)).status).toBe(404)
})
