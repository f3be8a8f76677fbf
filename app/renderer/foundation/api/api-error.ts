/*
 * Turns whatever a failed call threw into one error type with a status, a code and the details the
 * service gave. The HTTP client and the stream opener both pass their failures through
 * `toApiError`, so callers can decide by status or code alone. The first failure stays reachable
 * as the cause.
 */
import { type ApiErrorBody, type ApiErrorEntry, apiErrorBodySchema } from '@kavrix/service-records'

import { HttpError } from './http-error.ts'

export type ApiErrorFacts = {
  status: number
  code: string
  field?: string
  errors?: ApiErrorEntry[]
  cause?: unknown
}

/** The one error in which every failed call of the service ends. */
export class ApiError extends Error {
  override readonly name = 'ApiError'
  /** 0 when no answer came. */
  readonly status: number
  readonly code: string
  readonly field?: string
  readonly errors: ApiErrorEntry[]

  constructor({ status, code, field, errors = [], cause }: ApiErrorFacts) {
    super(`API answered ${status} ${code}`, { cause })
    this.status = status
    this.code = code
    this.field = field
    this.errors = errors
  }

  get isUnauthorized(): boolean {
    return this.status === 401
  }

  get isRetryable(): boolean {
    // No answer, a time-out, too many requests and faults of the server may pass; other refusals
    // such as 409 would come again.
    return this.status === 0 || this.status === 408 || this.status === 429 || this.status >= 500
  }
}

export function toApiError(failure: unknown): ApiError {
  // An error already translated, such as one from renewing the session, keeps its status and code.
  if (failure instanceof ApiError) return failure
  // Without an answer there is no body to read, so a cancelled request also ends as `network`.
  if (!(failure instanceof HttpError) || failure.status === 0) {
    const isTimeout = failure instanceof HttpError && failure.code === 'timeout'
    return new ApiError({ status: 0, code: isTimeout ? 'timeout' : 'network', cause: failure })
  }
  const { code, field, errors } = errorBodyOf(failure.body)
  // The code of the body comes first, then that of its first entry, then one made of the status,
  // such as `http.502`.
  return new ApiError({
    status: failure.status,
    code: code ?? errors?.[0]?.code ?? `http.${failure.status}`,
    field,
    errors,
    cause: failure,
  })
}

/** Whether the service could not be reached at all. */
export function isNetworkFailure(error: unknown): boolean {
  return (error instanceof ApiError || error instanceof HttpError) && error.status === 0
}

function errorBodyOf(body: unknown): ApiErrorBody {
  const parsed = apiErrorBodySchema.safeParse(body)
  // One field of the wrong type discards the whole body: `{ code: 7, errors: 'none' }` with status
  // 404 gives `http.404`.
  return parsed.success ? parsed.data : {}
}
