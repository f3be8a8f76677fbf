import { mediaRecordSchema, stockImportSchema, stockPageSchema } from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { probeAddress } from '../testing/test-media.ts'
import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

const search = (query: string) => client.ask(stockPageSchema, 'GET', `stock/${query}`)

test('pages count from 0 and hold only what the search names', async () => {
  const first = await search('gifs?query=cats&page=0&limit=5')
  const second = await search(`gifs?query=cats&page=${first.nextPage}&limit=5`)
  const titles = [...first.assets, ...second.assets].map(({ title }) => title)
  expect([new Set(titles).size, second.nextPage]).toEqual([8, null])
  for (const title of titles) expect(title).toMatch(/cat/i)
  expect((await search('images?query=submarine')).assets).toEqual([])
})

test.for(['images', 'videos'])('imported %s are what the search promised', async (kind) => {
  const { id, provider, type, width, height, durationMs } = (await search(`${kind}?query=box`))
    .assets[0]!
  const order = { provider, type, assetId: id, projectId: 'mine' }
  const { mediaId } = await client.ask(stockImportSchema, 'POST', 'stock/imports', order)
  const media = await client.ask(mediaRecordSchema, 'GET', `media/${mediaId}`)
  expect(media).toMatchObject({ contentKind: type, projectIds: ['mine'], hasAudio: false })
  const facts = await probeAddress(media.playback!.url)
  expect(facts).toMatchObject({ width, height, ...(durationMs && { durationMs }) })
})
