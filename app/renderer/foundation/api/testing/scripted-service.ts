import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import { type AppConfig, getAppConfig } from '../../configuration/index.ts'

export type ReceivedRequest = {
  method: string
  /** With its query, relative to the API base. */
  path: string
  headers: Record<string, string | string[] | undefined>
  body: unknown
}

export type ScriptedAnswer = {
  status?: number
  headers?: Record<string, string>
  /** JSON, unless it is text already. */
  body?: unknown
}

/** Undefined cuts the connection without an answer. */
export type Script = (
  request: ReceivedRequest,
) => ScriptedAnswer | undefined | Promise<ScriptedAnswer>

/** A service on this computer that answers what a test tells it to. */
export async function startScriptedService(script: Script) {
  const requests: ReceivedRequest[] = []
  const server = createServer(async (incoming, response) => {
    const text = (await Array.fromAsync(incoming)).join('')
    const request = {
      method: incoming.method ?? '',
      path: (incoming.url ?? '').replace('/api/', ''),
      headers: incoming.headers,
      body: text === '' ? undefined : JSON.parse(text),
    }
    requests.push(request)
    const answer = await script(request)
    if (!answer) return void incoming.socket.destroy()
    const { status = 200, headers, body = '' } = answer
    const isText = typeof body === 'string'
    response.writeHead(status, {
      ...(!isText && { 'content-type': 'application/json' }),
      ...headers,
    })
    response.end(isText ? body : JSON.stringify(body))
  })
  await new Promise<void>((resolve) => {
    server.listen(0, '127.0.0.1', resolve)
  })
  const { port } = server.address() as AddressInfo
  return {
    requests,
    config: configFor(`http://127.0.0.1:${port}/api`),
    [Symbol.asyncDispose]: async () => {
      server.closeAllConnections()
      await new Promise((resolve) => {
        server.close(resolve)
      })
    },
  }
}

export function configFor(apiBase: string): AppConfig {
  return {
    ...getAppConfig(),
    API_BASE: apiBase,
    AUTH_BASE_URL: `${apiBase}/authentication`,
    GOOGLE_CLIENT_ID: 'web-client',
  }
}
