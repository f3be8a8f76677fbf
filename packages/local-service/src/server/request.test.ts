import { userViewSchema } from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

const nested = (levels: number): string => '{"a":'.repeat(levels) + '1' + '}'.repeat(levels)
const listed = (entry: object): string => JSON.stringify(Array(1_000_000).fill(entry))

test.each([
  ['a choice of another kind', 'PATCH', 'users/me/preferences', '{"language":7}'],
  [
    'more levels than can be saved',
    'PATCH',
    'users/me/preferences',
    `{"layoutConfig":${nested(1e5)}}`,
  ],
  ['more files than anybody has', 'POST', 'media/uploads', `{"files":${listed({})}}`],
  ['a name that nobody has written', 'POST', 'folders', JSON.stringify({ name: 'x'.repeat(1e6) })],
])('%s is refused, and everybody is served as before', async (_what, method, path, body) => {
  const headers = { authorization: `Bearer ${client.accessToken}` }
  const { status } = await fetch(`${service.address}/api/${path}`, { method, headers, body })
  expect(status).toBe(400)
  expect(await client.outcome('PATCH', 'users/me/preferences', { language: 'it' })).toBe('204')
  const { preferences } = await client.ask(userViewSchema, 'GET', 'users/me')
  expect(preferences).toEqual({ language: 'it' })
})
