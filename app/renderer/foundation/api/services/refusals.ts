import { type RefusedAnswer, refusedAnswerSchema } from '@kavrix/service-records'

import { AnswerMismatchError } from '../answer.ts'
import { ApiError, toApiError } from '../api-error.ts'
import { HttpError } from '../http-error.ts'

/** A refusal whose code an area of the service has a name for. */
export abstract class AreaRefusal extends Error {
  readonly code: string
  readonly status: number

  constructor(area: string, error: ApiError) {
    super(`${area} API refused the request: ${error.code}`, { cause: error })
    this.code = error.code
    this.status = error.status
  }
}

/** Gives a failure the class of its area when its code is one of the area's own. */
export function refusalMapper(
  codes: readonly string[],
  refusalOf: (error: ApiError) => Error,
): (failure: unknown) => Error {
  return (failure) => {
    if (failure instanceof AnswerMismatchError || isAbort(failure)) return failure
    const error = toApiError(failure)
    return codes.includes(error.code) ? refusalOf(error) : error
  }
}

/** What a refused answer says of itself, from services whose entries carry a code alone. */
export function refusedAnswerOf({ cause }: ApiError): RefusedAnswer {
  return refusedAnswerSchema.parse(cause instanceof HttpError ? cause.body : undefined)
}

/** For `catch`: an expected refusal is an answer of its own; every other failure goes on. */
export function answerOnRefusal<Value>(
  isExpected: (error: ApiError) => boolean,
  value: Value,
): (failure: unknown) => Value {
  return (failure) => {
    if (failure instanceof ApiError && isExpected(failure)) return value
    throw failure
  }
}

export function isNotFound(error: ApiError): boolean {
  return error.status === 404
}

function isAbort(failure: unknown): failure is DOMException {
  return failure instanceof DOMException && failure.name === 'AbortError'
}

type Operations = Record<string, (...parameters: never[]) => Promise<unknown>>

/** The same operations, each failing with what the mapper makes of its failure. */
export function withFailures<Service extends Operations>(
  service: Service,
  errorOf: (failure: unknown) => unknown,
): Service {
  const mapped = Object.entries(service).map(([name, operation]) => [
    name,
    (...parameters: never[]) =>
      operation(...parameters).catch((failure: unknown) => {
        throw errorOf(failure)
      }),
  ])
  return Object.fromEntries(mapped) as Service
}
