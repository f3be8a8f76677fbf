import type { IncomingMessage, ServerResponse } from 'node:http'
import {
  constants,
  createSecureServer,
  type Http2ServerRequest,
  type Http2ServerResponse,
} from 'node:http2'
import type { AddressInfo, Server, Socket } from 'node:net'
import { pipeline } from 'node:stream/promises'

import { addressesOf, isLocalHost } from './addresses.ts'
import { type Answer, Refusal, refusalAnswer } from './answer.ts'
import type { Certificate } from './certificate.ts'
import type { ServiceRequest } from './request.ts'

// Importing this module by name would load the runtime's web client with it.
const { createServer } = process.getBuiltinModule('node:http')

type IncomingRequest = IncomingMessage | Http2ServerRequest
type OutgoingResponse = ServerResponse | Http2ServerResponse
export type Log = (line: string) => void

/** Answers a request, or null to cut the connection without an answer. */
export type RequestHandler = (request: ServiceRequest) => Promise<Answer | null>

export type WebServer = { port: number; close: () => Promise<void> }

const PAGE_ACCESS_HEADERS = {
  'access-control-allow-origin': '*',
  'access-control-expose-headers':
    'location, range, date, content-range, content-length, accept-ranges, etag',
}
/** What these answer is for people and tests: no other website may read it. */
const CLOSED_PATHS = /^\/(desktop|settings|control)\//

/** On a busy computer five seconds, as usual, can pass before a request on the way is seen. */
const IDLE_CONNECTION_MS = 60_000

export function listenSecurely(
  port: number,
  { key, cert }: Certificate,
  handler: RequestHandler,
  log: Log,
): Promise<WebServer> {
  const respond = createResponder('https', handler, log)
  return listen(createSecureServer({ key, cert, allowHTTP1: true }, respond), port)
}

export function listenPlainly(port: number, handler: RequestHandler, log: Log): Promise<WebServer> {
  const respond = createResponder('http', handler, log)
  return listen(createServer({ keepAliveTimeout: IDLE_CONNECTION_MS }, respond), port)
}

async function listen(server: Server, port: number): Promise<WebServer> {
  const sockets = new Set<Socket>()
  server.on('connection', (socket) => {
    sockets.add(socket)
    socket.once('close', () => sockets.delete(socket))
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
  return {
    port: (server.address() as AddressInfo).port,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve())
        for (const socket of sockets) socket.destroy()
      }),
  }
}

function createResponder(protocol: 'http' | 'https', handler: RequestHandler, log: Log) {
  return async (incoming: IncomingRequest, response: OutgoingResponse): Promise<void> => {
    const request = requestOf(protocol, incoming)
    const cut = connectionCutter(incoming)
    try {
      const answer = request ? await answerOf(request, handler, log) : { status: 421 }
      if (answer) await send(answer, incoming, response)
      else cut()
    } catch {
      // The asking side went away while its answer was on the way.
      cut()
    }
  }
}

async function answerOf(
  request: ServiceRequest,
  handler: RequestHandler,
  log: Log,
): Promise<Answer | null> {
  if (request.method === 'OPTIONS') return preflightAnswer(request)
  try {
    return await handler(request)
  } catch (error) {
    if (error instanceof Refusal) return refusalAnswer(error)
    if (isCutOff(request, error)) return null
    log(`${request.method} ${request.path} failed: ${String((error as Error)?.stack ?? error)}`)
    return refusalAnswer(new Refusal(500, 'InternalErrorException'))
  }
}

/** An HTTP/2 body that its sender gave up is not marked as destroyed. */
const isCutOff = ({ body }: ServiceRequest, error: unknown): boolean =>
  (body.destroyed && !body.readableEnded) ||
  (error as NodeJS.ErrnoException | null)?.code === 'ERR_STREAM_PREMATURE_CLOSE'

const preflightAnswer = ({ headers }: ServiceRequest): Answer => ({
  status: 204,
  headers: {
    'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
    'access-control-allow-headers': headers['access-control-request-headers'] ?? '',
    'access-control-max-age': '600',
  },
})

function requestOf(
  protocol: 'http' | 'https',
  incoming: IncomingRequest,
): ServiceRequest | undefined {
  const host = String(incoming.headers[':authority'] ?? incoming.headers.host ?? '')
  if (!isLocalHost(host)) return undefined
  const [path = '/', ...query] = (incoming.url ?? '/').split('?')
  return {
    method: incoming.method ?? 'GET',
    path,
    params: {},
    query: new URLSearchParams(query.join('?')),
    headers: incoming.headers,
    body: incoming,
    addresses: addressesOf(protocol, host),
  }
}

async function send(
  { status, headers = {}, body = '' }: Answer,
  incoming: IncomingRequest,
  response: OutgoingResponse,
): Promise<void> {
  response.statusCode = status
  const access: Record<string, string> = CLOSED_PATHS.test(incoming.url ?? '')
    ? {}
    : PAGE_ACCESS_HEADERS
  for (const [name, value] of Object.entries({ ...access, ...headers })) {
    response.setHeader(name, value)
  }
  if (typeof body === 'string') {
    if (body !== '' && incoming.method !== 'HEAD') {
      response.setHeader('content-length', String(Buffer.byteLength(body)))
      response.end(body)
    } else response.end()
    return
  }
  await pipeline(body, response)
}

/** Taken before the request is read: Node lets go of the socket of a request that broke off. */
function connectionCutter(incoming: IncomingRequest): () => void {
  if ('stream' in incoming) {
    const { stream } = incoming
    return () => stream.close(constants.NGHTTP2_INTERNAL_ERROR)
  }
  const { socket } = incoming
  return () => socket.destroy()
}
