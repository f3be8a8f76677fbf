import { afterAll, beforeAll, expect, test } from 'vitest'

import { startTestService, type TestService } from '../testing/test-service.ts'

let service: TestService

beforeAll(async () => {
  service = await startTestService()
})
afterAll(() => service[Symbol.asyncDispose]())

const get = (path: string) => fetch(`${service.address}${path}`)
const signatureOf = async (response: Response) => (await response.text()).slice(0, 4)

test('a stylesheet holds the weights that exist, with addresses that give font files', async () => {
  const sheet = await (await get('/web-fonts/css2?family=Cal+Sans:wght@400;600;700')).text()
  expect(new Set(sheet.match(/font-weight: \d+/g))).toEqual(new Set(['font-weight: 400']))
  expect(await signatureOf(await fetch(/url\((.*?)\)/.exec(sheet)![1]!))).toBe('wOF2')
  expect(await signatureOf(await get('/kavrix-static/fonts/komika-axis.ttf'))).toBe('wOF2')
})

test.each([
  ['/web-fonts/css2?family=No+Such:wght@400', 400],
  ['/web-fonts/css2?family=../zod:wght@400', 400],
  ['/web-fonts/anton/files/..%2Fpackage.json', 404],
  ['/web-fonts/..%2Fzod/files/index.js', 404],
])('%s is refused', async (path, status) => {
  expect((await get(path)).status).toBe(status)
})
