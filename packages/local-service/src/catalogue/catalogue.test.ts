/*
 * Checks the catalogue over HTTP against a running test service: paging and filters, access to
 * static files, and previews for the kinds that need them. One service and one signed-in client
 * serve all the tests, which only read from them.
 */
import { catalogPageSchema, palettePresetOf } from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient

// The client comes from the running service, so the order matters.
beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

test('a catalogue page holds what its facets, its search and its cursor ask for', async () => {
  const list = (query: string) => client.ask(catalogPageSchema, 'GET', `catalog/palette?${query}`)
  const first = await list('facet=group:retro&limit=5')
  const second = await list(`facet=group:retro&limit=5&cursor=${first.nextCursor}`)
  // Both pages are joined before counting: nine different ids show that the cursor neither repeats
  // an item nor skips one.
  const palettes = [...first.items, ...second.items].map(palettePresetOf)
  expect(new Set(palettes.map(({ group }) => group))).toEqual(new Set(['retro']))
  expect(new Set(palettes.map(({ id }) => id)).size).toBe(9)
  expect(palettes[0]!.colors.size).toBe(7)
  expect([second.nextCursor, (await list('search=no%20such')).items.length]).toEqual([null, 0])
})

test('its files are open to everybody, and nothing beside them is', async () => {
  const { items } = await client.ask(catalogPageSchema, 'GET', 'catalog/sfx')
  const sound = await fetch(items[0]!.variant.fileUrl!)
  expect([sound.status, sound.headers.get('content-type')]).toEqual([200, 'audio/mp4'])
  // The slashes are encoded because `fetch` would resolve a plain `../` itself, and the server
  // would never see it. The last path names a folder.
  for (const path of ['..%2Fcatalogue.json', 'motion%2F..%2F..%2Fstock.json', 'motion']) {
    expect((await fetch(`${service.address}/kavrix-static/${path}`)).status).toBe(404)
  }
})

test.for([
  ['caption-style', 'image/webp'],
  ['text-animation', 'video/webm'],
  ['animated-text', 'video/webm'],
  ['transition', 'video/webm'],
  ['effect', undefined],
  ['motion-background', undefined],
])('no %s was added without its preview being drawn', async ([kind, previewType]) => {
  const { items } = await client.ask(catalogPageSchema, 'GET', `catalog/${kind}`)
  // A picture is required of each item, a video or second picture only where the table names a
  // type.
  const lacking = items.filter(
    ({ variant }) => !variant.thumbnailUrl || (previewType && !variant.previewUrl),
  )
  // Comparing names makes a failure say which items lack a preview.
  expect(lacking.map(({ name }) => name)).toEqual([])
  const { previewUrl, thumbnailUrl } = items[0]!.variant
  const answer = await fetch(previewUrl ?? thumbnailUrl!)
  expect(answer.headers.get('content-type')).toBe(previewType ?? 'image/webp')
})
