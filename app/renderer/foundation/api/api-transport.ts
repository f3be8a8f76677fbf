/*
 * Offers two ways to the service over one authorised fetch: an HTTP client that reads and parses
 * answers, and an opener that leaves the body of a stream unread. Both end their failures in
 * `ApiError`, except a stream that its caller aborted.
 */
import { ApiError, toApiError } from './api-error.ts'
import { type ApiCollaborators, createApiFetch } from './api-fetch.ts'
import { type HttpClient, httpClientOver, type RequestOptions } from './http-client.ts'
import { HttpError } from './http-error.ts'

export type StreamRequest = Pick<RequestOptions, 'headers' | 'signal'> & {
  method?: string
  body?: unknown
}

/** Answers with the unread body of a stream that opened. */
export type OpenApiStream = (path: string, request?: StreamRequest) => Promise<Response>

export type ApiTransport = { http: HttpClient; openStream: OpenApiStream }

export function createApiTransport(collaborators: ApiCollaborators): ApiTransport {
  const apiFetch = createApiFetch(collaborators)
  return { http: createApiHttpClient(apiFetch), openStream: createStreamOpener(apiFetch) }
}

type ApiFetch = ReturnType<typeof createApiFetch>

function createApiHttpClient(apiFetch: ApiFetch): HttpClient {
  return httpClientOver(apiFetch, toApiError)
}

function createStreamOpener(apiFetch: ApiFetch): OpenApiStream {
  return async function openApiStream(path, { method = 'GET', body, headers, signal } = {}) {
    // No `timeoutMs` is given, because it would also cut off a stream that is open and being read.
    const answer = await apiFetch({
      method,
      path,
      body,
      signal,
      headers: { accept: 'text/event-stream', ...headers },
    }).catch((failure: unknown) => {
      // An abort by the caller passes unchanged, and an `ApiError` from renewing the session keeps
      // its status instead of becoming `network`.
      if (signal?.aborted || failure instanceof ApiError) throw failure
      throw new ApiError({ status: 0, code: 'network', cause: failure })
    })
    if (answer.ok) return answer
    // The fetch does not reject on a refusal, so the error is built here from the status and the
    // body.
    throw toApiError(
      new HttpError({
        method,
        url: path,
        status: answer.status,
        code: 'refused',
        body: await jsonBodyOf(answer),
      }),
    )
  }
}

async function jsonBodyOf(answer: Response): Promise<unknown> {
  if (!answer.headers.get('content-type')?.includes('json')) return undefined
  // A body that claims to be JSON but is broken must not hide the refusal; the error then takes
  // its code from the status.
  return answer.json().catch(() => undefined)
}
