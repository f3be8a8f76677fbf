/*
 * Drops a report or sends it through a fixed chain: the message is rewritten from the console
 * arguments, failed HTTP requests are grouped, tags are added and URL queries removed. Each step
 * works on the event that the step before it returned. The removal of queries comes last, so that
 * it also covers addresses which earlier steps wrote into the message or tags.
 */
import type { ErrorEvent } from '@sentry/browser'

import { describeError, errorDetails } from './error-details.ts'
import { isRecord } from './is-record.ts'
import { REPORTED_PREFIX } from './report-error.ts'
import { isReloadingForStaleBuild } from './stale-build.ts'
import {
  consoleArgumentsOf,
  tagFramingRenderError,
  tagMediaFetchFailure,
  tagStructuredCloneFailure,
  withMessage,
} from './tagged-diagnostics.ts'
import { withoutUrlQueries } from './without-url-queries.ts'

/**
 * Browsers word the same failure of a dynamic import differently, so several wordings are listed.
 */
const FAILED_MODULE_LOAD =
  /Failed to fetch dynamically imported module|Importing a module script failed|error loading dynamically imported module/

/**
 * Eight or more hex digits, or three or more decimal ones: 'clip 421' becomes 'clip <id>', while
 * 'clip 42' stays. The `g` flag is required, since `replaceAll` throws for a pattern without it.
 */
const IDENTIFIER = /[0-9a-f]{8,}|\d{3,}/gi

/** The last word on a report before it leaves the page: dropped, grouped with its like, or tagged. */
export function prepareErrorReport(
  event: ErrorEvent,
  { originalException: thrown }: { originalException?: unknown },
  isReloading = isReloadingForStaleBuild(),
): ErrorEvent | null {
  if (isReloading || isHandledElsewhere(event, thrown)) return null
  const described = describeConsoleArguments(event, thrown)
  const grouped = fingerprintHttpConsoleError(described, thrown)
  const tagged = tagFramingRenderError(tagMediaFetchFailure(grouped))
  return withoutUrlQueries(tagStructuredCloneFailure(tagged, thrown))
}

/** Reports that went their own way already, and failed loads that the reload guard answers. */
function isHandledElsewhere(event: ErrorEvent, thrown: unknown): boolean {
  // Only console captures can be dropped here. A report sent by `reportError` arrives without this
  // logger and passes, even for a failed module load.
  if (event.logger !== 'console') return false
  const [first] = consoleArgumentsOf(event)
  if (typeof first === 'string' && first.startsWith(REPORTED_PREFIX)) return true
  return thrown instanceof Error && FAILED_MODULE_LOAD.test(thrown.message)
}

function describeConsoleArguments(event: ErrorEvent, thrown: unknown): ErrorEvent {
  const list = consoleArgumentsOf(event)
  // When no argument is an object, the message that came with the event is kept.
  if (!list.some(isRecord)) return event
  const texts = list.map((argument) => {
    if (!isRecord(argument)) return String(argument)
    // The service keeps copies of the arguments; the error itself tells more than its copy.
    const isCopyOfThrown =
      isRecord(thrown) &&
      'message' in argument &&
      'message' in thrown &&
      argument.message === thrown.message
    return describeError(isCopyOfThrown ? thrown : argument)
  })
  return withMessage(event, texts.join(' '))
}

function fingerprintHttpConsoleError(event: ErrorEvent, thrown: unknown): ErrorEvent {
  const [first] = consoleArgumentsOf(event)
  const { name, status, code, message } = errorDetails(thrown)
  if (typeof first !== 'string' || name !== 'HttpError') return event
  // A status of 0 arrives here as undefined, so such a request is grouped by its code instead.
  const outcome = String(status ?? code ?? message)
  return { ...event, fingerprint: [first.replaceAll(IDENTIFIER, '<id>'), outcome] }
}
