/*
 * Asks the assistant for scripts, hooks and post suggestions. The script writer's two operations
 * are wrapped together, so a failure in either reaches the caller as a ScriptWriterError with one
 * of three reasons. Post suggestions have no such wrapper.
 */
import {
  postSuggestionSchema,
  type WrittenScript,
  writtenHooksSchema,
} from '@kavrix/service-records'

import { checkedBy, dataOf } from '../answer.ts'
import { toApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { path } from './path.ts'
import { withFailures } from './refusals.ts'

/**
 * Statuses that have a reason of their own; the rest counts as `failed`.
 */
const REASONS = new Map([
  [503, 'unavailable'],
  [429, 'rate_limited'],
] as const)

class ScriptWriterError extends Error {
  override readonly name = 'ScriptWriterError'
  readonly reason: 'unavailable' | 'rate_limited' | 'failed'

  constructor(failure: unknown) {
    // The cast satisfies the map's key type and checks nothing: a status such as 500 finds no
    // entry and falls through to `failed`. So does an answer that breaks its contract, like hooks
    // that are no list.
    const reason = REASONS.get(toApiError(failure).status as 503 | 429) ?? 'failed'
    super(reason, { cause: failure })
    this.reason = reason
  }
}

/** The recording screens know the form of the request. */
export type ScriptRequest = Readonly<Record<string, unknown>>

export function createScriptWriterContext({ http }: Pick<ApiTransport, 'http'>) {
  const operations = {
    writeScript: (request: ScriptRequest) =>
      http.post<WrittenScript>('assistant/scripts', request).then(dataOf),

    writeHooks: (request: { topic: string; locale: string; count: number }) =>
      http
        .post('assistant/hooks', request)
        .then(checkedBy(writtenHooksSchema))
        .then(({ hooks }) => hooks),
  }
  // Wrapping the whole object covers the checks on the answers as well as the requests, and an
  // operation added above is covered too.
  return withFailures(operations, (failure) => new ScriptWriterError(failure))
}

export function createPostSuggestionsContext({ http }: Pick<ApiTransport, 'http'>) {
  return {
    // The suggestion belongs to one revision of the project, named in the path; the request
    // carries no body.
    suggest: (projectId: string, revision: number) =>
      http
        .put(path`assistant/projects/${projectId}/revisions/${revision}/post-suggestion`)
        .then(checkedBy(postSuggestionSchema)),
  }
}
