import { afterAll, beforeAll, expect, test } from 'vitest'

import { mediaLibraryPageSchema } from '@kavrix/service-records'
import { createMediaTools } from '../media/media-tools.ts'
import { renderFilmOf } from '../testing/test-film.ts'
import { beginUpload, testVideo } from '../testing/test-media.ts'
import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

test('a render is an MP4 of the project’s size and length', async () => {
  const { finish } = await beginUpload(client, testVideo(5))
  const { render } = await renderFilmOf(client, (await finish()).url!)
  const tools = createMediaTools(new AbortController().signal)
  const facts = await tools.probe(render.videoUrl!, ['-protocol_whitelist', 'http,tcp'])
  expect(facts).toMatchObject({ width: 320, height: 240, fps: 30, hasAudio: true })
  expect(Math.abs(facts!.durationMs! - 2_000)).toBeLessThan(50)
})

test('a document can not bring other people’s videos into a render', async () => {
  const stranger = await service.signIn('stranger@kavrix.test')
  const list = 'media?contentKind=VIDEO&limit=1'
  const { media } = await stranger.ask(mediaLibraryPageSchema, 'GET', list)
  for (const url of [media[0]!.url!, 'gs://../../../etc/passwd', 'https://elsewhere.test/a.mp4']) {
    const { render } = await renderFilmOf(client, url)
    expect(render.error?.code).toBe('MEDIA_MISSING')
  }
})
