import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Readable } from 'node:stream'
import type { ReadableStream } from 'node:stream/web'

import { createAppProtocolHandler } from '../../src/main/app-scheme/app-protocol.ts'
import { desktopConfig } from '../../src/main/desktop-config.ts'
import { APP_ORIGIN } from '../../src/shared/app-origin.ts'

export type PageServer = { origin: string; close: () => void }

/** Serves a built page as the application does, security policy included, on a port of its own. */
export async function servePage(folder: string): Promise<PageServer> {
  const answerOf = createAppProtocolHandler({
    rendererDirectory: folder,
    config: desktopConfig({}),
  })
  const server: Server = createServer(async (request, response) => {
    const answer = await answerOf(new Request(APP_ORIGIN + request.url))
    response.writeHead(answer.status, Object.fromEntries(answer.headers))
    if (answer.body) Readable.fromWeb(answer.body as ReadableStream).pipe(response)
    else response.end()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  return { origin: `http://localhost:${port}`, close: () => server.close() }
}
