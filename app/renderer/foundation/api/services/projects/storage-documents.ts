import type { UploadTarget } from '@kavrix/service-records'

/** Makes the error of a storage request; its status is 0 when no answer came. */
export type StorageErrorOf = (status: number, cause?: unknown) => Error

/** Browsers refuse to send more than this beyond the page's life; more goes as it always does. */
const KEEPALIVE_MAX_BYTES = 65_536

export type StorageOptions = { keepalive?: boolean; signal?: AbortSignal }

/** Replays the signed request that puts a JSON document into storage. */
export async function putDocument(
  { url, method, headers }: UploadTarget,
  body: string,
  errorOf: StorageErrorOf,
  { keepalive, signal }: StorageOptions = {},
): Promise<void> {
  const sent = new Headers(headers)
  if (!sent.has('content-type')) sent.set('content-type', 'application/json')
  const request = {
    method,
    headers: sent,
    body,
    keepalive: keepalive && new Blob([body]).size <= KEEPALIVE_MAX_BYTES,
    signal,
  }
  await succeeding(() => fetch(url, request), errorOf, signal)
}

/** Reads a JSON document from its signed address, without any header of the API. */
export async function readDocument(
  url: string,
  errorOf: StorageErrorOf,
  signal?: AbortSignal,
): Promise<unknown> {
  const answer = await succeeding(() => fetch(url, { signal }), errorOf, signal)
  return answer.json().catch((cause: unknown) => {
    throw signal?.aborted ? cause : errorOf(answer.status, cause)
  })
}

async function succeeding(
  send: () => Promise<Response>,
  errorOf: StorageErrorOf,
  signal: AbortSignal | undefined,
): Promise<Response> {
  const answer = await send().catch((cause: unknown) => {
    throw signal?.aborted ? cause : errorOf(0, cause)
  })
  if (!answer.ok) throw errorOf(answer.status)
  return answer
}
