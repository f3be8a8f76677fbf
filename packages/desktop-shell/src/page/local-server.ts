import { randomBytes } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream as NodeReadableStream } from 'node:stream/web'

import type { SchemeHandler } from '../platform.ts'
import type { PageAddresses } from './page-addresses.ts'

/** Paths of the page's host that this layer answers itself. */
const OWN_PATHS = '/.desktop-shell/'
export const START_PATH = `${OWN_PATHS}start`
export const BYTES_PATH = `${OWN_PATHS}bytes/`

export type LocalServer = {
  readonly port: number
  /** Only requests with this cookie reach the page's host. */
  readonly accessCookie: { name: string; value: string }
}

export type LocalServerOptions = {
  addresses: PageAddresses
  handlerOf(scheme: string): SchemeHandler | undefined
  /** The document that a window shows until its page arrives. */
  startDocument(): string
  receiveBytes(token: string, request: IncomingMessage): Promise<void>
}

// Importing this module by name would load the runtime's web client with it, which takes as long as
// the start of the runtime itself.
const { createServer } = process.getBuiltinModule('node:http')

/** Requests need the runtime's web client. It loads best while the browser is starting. */
export const loadWebClient = (): void => void new Request('http://localhost/')

const requestOf = (url: string, message: IncomingMessage, addresses: PageAddresses): Request => {
  const headers = new Headers()
  for (const [name, value] of Object.entries(message.headers)) {
    for (const text of [value ?? []].flat()) headers.append(name, text)
  }
  const origin = headers.get('origin')
  if (origin) headers.set('origin', addresses.fromBrowser(origin))
  const method = message.method ?? 'GET'
  const hasBody = method !== 'GET' && method !== 'HEAD'
  const body = hasBody ? (Readable.toWeb(message) as ReadableStream) : undefined
  return new Request(url, { method, headers, body, duplex: 'half' } as RequestInit)
}

const sendResponse = async (
  answer: Response,
  response: ServerResponse,
  addresses: PageAddresses,
): Promise<void> => {
  for (const [name, value] of answer.headers) {
    response.appendHeader(name, addresses.headerToBrowser(value))
  }
  response.writeHead(answer.status)
  if (!answer.body) return void response.end()
  response.flushHeaders()
  const body = Readable.fromWeb(answer.body as NodeReadableStream)
  // The page stops reading whenever it has seen enough; that also ends the body's source.
  await pipeline(body, response).catch(() => {})
}

const refuse = (response: ServerResponse, status: number): void => {
  response.writeHead(status).end()
}

/** Serves the schemes' handlers to the browser on a free port of this computer. */
export const startLocalServer = async ({
  addresses,
  handlerOf,
  startDocument,
  receiveBytes,
}: LocalServerOptions): Promise<LocalServer> => {
  const accessCookie = { name: 'desktop-shell', value: randomBytes(24).toString('base64url') }
  const cookieText = `${accessCookie.name}=${accessCookie.value}`

  const isFromPage = (request: IncomingMessage): boolean =>
    (request.headers.cookie ?? '').split(/; */).includes(cookieText)

  const answer = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const host = request.headers.host ?? ''
    const path = request.url ?? '/'
    const url = addresses.ofRequest(host, path)
    if (!url) return refuse(response, 403)
    if (host === addresses.pageHost) {
      if (path === START_PATH) {
        response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
        return void response.end(startDocument())
      }
      if (!isFromPage(request)) return refuse(response, 403)
      if (path.startsWith(BYTES_PATH)) {
        await receiveBytes(path.slice(BYTES_PATH.length), request)
        return refuse(response, 204)
      }
    }
    const handler = handlerOf(new URL(url).protocol.slice(0, -1))
    if (!handler) return refuse(response, 404)
    await sendResponse(await handler(requestOf(url, request, addresses)), response, addresses)
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      console.error('Could not answer the page', request.url, error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    })
  })
  // The browser keeps its connections; one closed under a request would fail it.
  server.keepAliveTimeout = 0
  server.requestTimeout = 0
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(0, '127.0.0.1', resolve)
  })
  // Windows keep the application alive, not the server behind them.
  server.unref()
  return { port: (server.address() as AddressInfo).port, accessCookie }
}
