/*
 * Checks in a real browser that a traced session reaches the service and leaves nothing behind in
 * the page. Vite builds the page and its worker in memory, a small local server hands them out,
 * and the page gets the address and token of a user signed in to a test service. The page's own
 * count of remaining traces and the answers to its PUT requests then decide.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'

import { build } from 'vite'
import type { Rollup } from 'vite'
import { expect, onTestFinished, test } from 'vitest'

import { launchPageBrowser } from '../../app/scripts/testing/page-browser.ts'
import { startTestService } from '../../packages/local-service/src/testing/test-service.ts'

/** The page and its worker, as a build makes them. */
const buildFiles = async (): Promise<Map<string, string>> => {
  const output = await build({
    configFile: false,
    logLevel: 'error',
    worker: { format: 'es' },
    build: {
      write: false,
      rollupOptions: { input: join(import.meta.dirname, 'trace-session.page.ts') },
    },
  })
  // The entry is renamed to the fixed name that the HTML below asks for. The other files keep
  // theirs, because the built code refers to them by name.
  const files = (output as Rollup.RollupOutput).output.map((file): [string, string] => [
    file.type === 'chunk' && file.isEntry ? 'page.js' : file.fileName,
    file.type === 'chunk' ? file.code : String(file.source),
  ])
  return new Map(files)
}

const servePage = async (): Promise<string> => {
  const files = await buildFiles()
  const server = createServer((request, response) => {
    // A path that is not among the built files gets the HTML, and so does the bare address.
    const script = files.get(request.url!.slice(1))
    response.setHeader('content-type', script === undefined ? 'text/html' : 'text/javascript')
    response.end(script ?? '<!doctype html><script type="module" src="/page.js"></script>')
  })
  // Port 0 lets the system choose a free port, which is known only once the server is listening.
  await new Promise<void>((resolve) => {
    server.listen(0, '127.0.0.1', resolve)
  })
  onTestFinished(() => void server.close())
  return `http://localhost:${(server.address() as AddressInfo).port}`
}

test('a session ends up on the service, and nothing of it stays here', async () => {
  await using service = await startTestService()
  const { userId, accessToken } = await service.signIn()
  const address = await servePage()
  const browser = await launchPageBrowser()
  onTestFinished(() => browser.close())
  const page = await browser.newPage()
  const uploads: boolean[] = []
  // Attached before the page opens, so that no upload goes uncounted.
  page.on('response', (response) => {
    if (response.request().method() === 'PUT') uploads.push(response.ok())
  })
  await page.goto(address)
  await page.evaluate((auth) => window.traceSession(auth), {
    base: `${service.address}/api/engine-sessions`,
    authorization: `Bearer ${accessToken}`,
    userId,
  })
  await expect.poll(() => page.evaluate(() => window.tracesLeft())).toBe(0)
  // The project and the one piece.
  await expect.poll(() => uploads).toEqual([true, true])
})
