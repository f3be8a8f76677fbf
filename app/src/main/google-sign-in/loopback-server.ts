import { once } from 'node:events'
import type { Server } from 'node:http'

import { CALLBACK_PAGE } from './callback-page.ts'
import { loopbackCallbackOf, type ReceivedCallback } from './loopback-callback.ts'

const LOOPBACK_HOST = '127.0.0.1'

const ANSWER_HEADERS = {
  'Content-Type': 'text/html; charset=utf-8',
  'Cache-Control': 'no-store',
  Connection: 'close',
}

export type LoopbackServer = {
  redirectUri: string
  /** The first request that Google's redirect made. */
  callback: Promise<ReceivedCallback>
  close(): void
}

const listenOnEphemeralPort = async (server: Server): Promise<number> => {
  server.listen(0, LOOPBACK_HOST)
  await once(server, 'listening')
  const address = server.address()
  if (!address || typeof address === 'string') throw new Error('The loopback server has no port')
  return address.port
}

export const openLoopbackServer = async (expectedState: string): Promise<LoopbackServer> => {
  // Only a sign-in needs it, and it takes long to load.
  const { createServer } = await import('node:http')
  const { promise: callback, resolve } = Promise.withResolvers<ReceivedCallback>()
  const server = createServer((request, response) => {
    const received = loopbackCallbackOf(request.url ?? '', expectedState)
    if (received.kind === 'unrelated') {
      response.writeHead(404, ANSWER_HEADERS).end()
      return
    }
    // Whoever receives the callback closes every connection, so the page has to be out first.
    response.once('close', () => resolve(received))
    response.writeHead(200, ANSWER_HEADERS).end(CALLBACK_PAGE)
    server.close()
  })
  const port = await listenOnEphemeralPort(server)
  return {
    redirectUri: `http://${LOOPBACK_HOST}:${port}`,
    callback,
    close() {
      server.close()
      server.closeAllConnections()
    },
  }
}
