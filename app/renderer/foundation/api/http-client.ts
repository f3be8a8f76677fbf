/*
 * Builds HTTP clients over any function that fetches, and supplies the plain fetch beneath them. A
 * call gets its method and time-out, is fetched, read as text and parsed; a refusal or a missing
 * answer becomes an `HttpError`. The owner of a client may translate that error last, as the API
 * transport does. Reading happens in one place, so a fetch function must return its answer with
 * the body unread.
 */
import { ApiError } from './api-error.ts'
import { HttpError, type HttpErrorCode } from './http-error.ts'

const API_TIMEOUT_MS = 60_000

type QueryValue = string | number | boolean | null | undefined
type QueryPair = readonly [name: string, value: QueryValue]

/** A list may repeat a name and keeps its order; absent values are left out. */
export type QueryParameters = Readonly<Record<string, QueryValue>> | readonly QueryPair[]

export type RequestOptions = {
  query?: QueryParameters
  headers?: Readonly<Record<string, string>>
  signal?: AbortSignal
  timeoutMs?: number
}

export type HttpRequest = RequestOptions & { method: string; path: string; body?: unknown }

export type HttpAnswer<Data = unknown> = {
  data: Data
  headers: Headers
  status: number
  /** Method and path, for messages about the answer. */
  endpoint: string
}

type Ask = <Data = unknown>(path: string, options?: RequestOptions) => Promise<HttpAnswer<Data>>
type Send = <Data = unknown>(
  path: string,
  body?: unknown,
  options?: RequestOptions,
) => Promise<HttpAnswer<Data>>

export type HttpClient = { get: Ask; delete: Ask; post: Send; put: Send; patch: Send }

/**
 * `errorOf` sees each failure of an exchange, and what it returns is thrown; by default that is
 * the failure itself.
 */
export function httpClientOver(
  fetchAnswer: (request: HttpRequest) => Promise<Response>,
  errorOf: (failure: unknown) => unknown = (failure) => failure,
): HttpClient {
  async function exchange<Data>(request: HttpRequest): Promise<HttpAnswer<Data>> {
    try {
      // The `await` is needed: without it a rejection would leave the function past this `catch`.
      return await readAnswer<Data>(request, fetchAnswer)
    } catch (failure) {
      throw errorOf(failure)
    }
  }
  // The options follow the default time-out and may replace it; method and path come last and
  // cannot be replaced.
  const asking =
    (method: string): Ask =>
    (path, options) =>
      exchange({ timeoutMs: API_TIMEOUT_MS, ...options, method, path })
  const sending =
    (method: string): Send =>
    (path, body, options) =>
      exchange({ timeoutMs: API_TIMEOUT_MS, ...options, method, path, body })
  return {
    get: asking('GET'),
    delete: asking('DELETE'),
    post: sending('POST'),
    put: sending('PUT'),
    patch: sending('PATCH'),
  }
}

/** A client without session or base address: its paths are whole addresses. */
export function createPlainHttpClient(): HttpClient {
  return httpClientOver((request) => fetchOnce(request.path, request))
}

/** Sends a request once; its time-out covers the reading of the answer as well. */
export function fetchOnce(url: string, request: Omit<HttpRequest, 'path'>): Promise<Response> {
  const { method, body, timeoutMs, signal } = request
  const headers = new Headers(body === undefined ? {} : { 'content-type': 'application/json' })
  // `set` replaces regardless of case, so a caller can give another content type.
  for (const [name, value] of Object.entries(request.headers ?? {})) headers.set(name, value)
  // The time runs from this call, so a request repeated after a renewed session gets its full time
  // again.
  const limits = [signal, timeoutMs === undefined ? undefined : AbortSignal.timeout(timeoutMs)]
  return fetch(url, {
    method,
    headers,
    body: body === undefined ? undefined : JSON.stringify(body),
    signal: AbortSignal.any(limits.filter((limit) => limit !== undefined)),
  })
}

export function queryTextOf(parameters: QueryParameters): string {
  const pairs: readonly QueryPair[] = Array.isArray(parameters)
    ? parameters
    : Object.entries(parameters)
  // Only null and undefined are absent; 0, false and the empty string are sent: `{ page: 0,
  // search: null }` gives `page=0`.
  const present = pairs.filter(([, value]) => value !== undefined && value !== null)
  return new URLSearchParams(present.map(([name, value]) => [name, String(value)])).toString()
}

async function readAnswer<Data>(
  request: HttpRequest,
  fetchAnswer: (request: HttpRequest) => Promise<Response>,
): Promise<HttpAnswer<Data>> {
  const { method, path: url, signal } = request
  try {
    const answer = await fetchAnswer(request)
    // Read before the status is checked, so that a refusal carries its body along. A failure while
    // reading is caught below like one of the fetch.
    const data = parsedOrText(await answer.text())
    const { ok, status, headers } = answer
    if (!ok) throw new HttpError({ method, url, status, code: 'refused', body: data })
    return { data: data as Data, headers, status, endpoint: `${method} ${url}` }
  } catch (failure) {
    // A refusal from above and an `ApiError` from renewing the session already say what happened;
    // the rest never got a complete answer.
    if (failure instanceof HttpError || failure instanceof ApiError) throw failure
    throw new HttpError({ method, url, code: codeWithoutAnswer(failure, signal) })
  }
}

function parsedOrText(text: string): unknown {
  // An empty body, as with status 204, is not valid JSON and would otherwise end as an empty text.
  if (text === '') return null
  try {
    return JSON.parse(text)
  } catch {
    // Text such as the HTML page of a gateway is kept as it came.
    return text
  }
}

function codeWithoutAnswer(failure: unknown, signal: AbortSignal | undefined): HttpErrorCode {
  // `AbortSignal.timeout` aborts with a `TimeoutError`, which tells it from an abort by the
  // caller.
  if (failure instanceof DOMException && failure.name === 'TimeoutError') return 'timeout'
  return signal?.aborted ? 'cancelled' : 'network'
}
