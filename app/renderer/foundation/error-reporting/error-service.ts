/*
 * Starts the Sentry browser client with this app's filters and turns each report into a captured
 * message or exception. An event first passes the media diagnostics integration, which may add
 * tags, and then `beforeSend`, which adds the shared contexts and may drop or reshape it. Console
 * errors enter the same path through the console capture. Breadcrumbs and traces do not reach
 * `beforeSend`; they go through `withoutUrlQueries` instead.
 */
import {
  type BrowserOptions,
  browserTracingIntegration,
  captureConsoleIntegration,
  captureException,
  captureMessage,
  type ErrorEvent,
  getClient,
  getCurrentScope,
  getDefaultIntegrations,
  getIsolationScope,
  init,
  lastEventId,
  setUser,
} from '@sentry/browser'

import { appEnvironment, readBuildEnv } from '../configuration/index.ts'
import { mediaDiagnosticsOf } from './media-diagnostics.ts'
import { prepareErrorReport } from './prepare-error-report.ts'
import { type ErrorReport, type ErrorService, readSharedContexts } from './report-error.ts'
import { consoleArgumentsOf } from './tagged-diagnostics.ts'
import { withoutUrlQueries } from './without-url-queries.ts'

/**
 * With a `normalizeDepth` of 8, objects nested deeper than eight levels leave as placeholders such
 * as '[Object]'.
 */
const ERROR_SERVICE_CONFIG = {
  tracesSampleRate: 0.1,
  // Traces leave as a whole, so that their addresses can be cleaned before.
  traceLifecycle: 'static',
  normalizeDepth: 8,
  // A trace would list each request's query beside its address, with signatures and one-time codes.
  dataCollection: { urlQueryParams: false },
} as const

/**
 * The client tests these against an event's message and against its 'Type: value' form, which is
 * how a pattern such as `^TypeError: Failed to fetch` can match. A match drops the event before
 * `beforeSend` runs, and that holds for reports from `reportError` too.
 */
const ERROR_REPORT_IGNORED_MESSAGES = [
  /Talisman extension/,
  /Failed to connect to MetaMask/,
  /Error invoking postMessage: Java object is gone/,
  /reading 'M_ID'/,
  /reading 'domInteractive'/,
  /Invalid call to runtime\.sendMessage\(\)\. Tab not found/,
  /\[Rewardful\]/,
  /Referred visits must have either a valid referral ID/,
  /^AbortError/,
  /Fetch is aborted/,
  /Cancel rendering route/,
  /ChunkLoadError/,
  /^Error loading route module `.+`, reloading page\.\.\./,
  /^TypeError: Failed to fetch/,
  /^TypeError: Load failed/,
  /ExperimentalWarning/,
  /\[GSI_LOGGER\]/,
  /The user agent does not support public key credentials/,
  /signal is aborted without reason/,
  /Error retrieving a token/,
  /ImpersonationIsReadOnlyException/,
]

const ERROR_REPORT_DENIED_SCRIPT_URLS = [
  /\/executors\/\d+\.js/,
  /^chrome-extension:\/\//,
  /^moz-extension:\/\//,
  /^safari-(web-)?extension:\/\//,
]

/**
 * A string in `denyUrls` matches every script address that contains it, so an empty host must stay
 * out of the list: it would match them all.
 */
function deniedScriptUrls() {
  const affiliateHost = readBuildEnv('VITE_AFFILIATE_API_URL')
  return affiliateHost
    ? [...ERROR_REPORT_DENIED_SCRIPT_URLS, affiliateHost]
    : ERROR_REPORT_DENIED_SCRIPT_URLS
}

export type ErrorServiceOptions = {
  address: string
  routePatternOf: (path: string) => string
  transport?: BrowserOptions['transport']
}

/** Starts the error-reporting service's client and sends reports through it. */
export function createErrorService(options: ErrorServiceOptions): ErrorService {
  // The returned functions hold no client of their own but reach the page's current one, so `init`
  // has to run before any of them is used.
  init(errorReportOptions(options))
  return {
    send,
    setUser,
    release: () => getClient()?.getOptions().release,
    identifiers: () => ({
      traceId: getCurrentScope().getPropagationContext().traceId,
      sessionId: getIsolationScope().getSession()?.sid,
      lastEventId: lastEventId(),
    }),
  }
}

function errorReportOptions({
  address,
  routePatternOf,
  transport,
}: ErrorServiceOptions): BrowserOptions {
  const routeTraces = browserTracingIntegration({
    // A navigation's trace starts before the address changes; its name is the path it leads to.
    beforeStartSpan: (span) => ({ ...span, name: routePatternOf(span.name) }),
  })
  // Only `console.error` becomes a report. A report of level 'warning' is written with
  // `console.warn`, so it reaches the service through `send` alone.
  const consoleErrorCapture = captureConsoleIntegration({ levels: ['error'] })
  return {
    ...ERROR_SERVICE_CONFIG,
    dsn: address,
    transport,
    environment: appEnvironment(),
    // The duplicate filter takes an error that was written to the console for its later, tagged report.
    defaultIntegrations: getDefaultIntegrations({}).filter(({ name }) => name !== 'Dedupe'),
    integrations: [routeTraces, consoleErrorCapture, mediaDiagnosticsIntegration],
    // The event's own contexts are spread last, so they replace a shared context of the same name.
    beforeSend: (event, hint) =>
      prepareErrorReport(
        { ...event, contexts: { ...readSharedContexts(), ...event.contexts } },
        hint,
      ),
    beforeBreadcrumb: withoutUrlQueries,
    beforeSendTransaction: withoutUrlQueries,
    ignoreErrors: ERROR_REPORT_IGNORED_MESSAGES,
    denyUrls: deniedScriptUrls(),
  }
}

/**
 * The element type of the list form of `defaultIntegrations`, whose other form is `false`.
 */
type Integration = Exclude<BrowserOptions['defaultIntegrations'], false | undefined>[number]

const mediaDiagnosticsIntegration: Integration = {
  name: 'MediaDiagnostics',
  // Event processors run before the client normalizes an event into plain copies, so the console
  // arguments are still live objects here and a media event still leads to its element. By the
  // time of `beforeSend` that link is gone.
  processEvent: (event, hint) => {
    try {
      const written = consoleArgumentsOf(event as ErrorEvent)
      const diagnostics = mediaDiagnosticsOf(written, hint.originalException)
      if (!diagnostics) return event
      const { error, sourceType } = diagnostics.media
      return {
        ...event,
        tags: {
          ...event.tags,
          media_diagnostics: 'true',
          media_diagnostic_kind: 'element',
          media_error_code: error ? String(error.code) : 'none',
          media_source_type: sourceType,
        },
        contexts: { ...event.contexts, media_diagnostics: diagnostics },
      }
    } catch {
      // Reading foreign objects can throw; the report then leaves without diagnostics instead of
      // being lost.
      return event
    }
  },
}

function send(report: ErrorReport): void {
  const { level, tags, fingerprint, contexts, extra, user } = report
  // The fingerprint is copied because the client's type asks for a mutable list. Without one, the
  // service groups the report by its own rules.
  const scope = {
    level,
    tags,
    contexts,
    extra,
    user,
    fingerprint: fingerprint && [...fingerprint],
  }
  if ('message' in report) captureMessage(report.message, scope)
  else captureException(unseenCopyOf(report.error), scope)
}

/** The client sends no error object twice, yet one from the console lacks its report's tags. */
function unseenCopyOf(thrown: unknown): unknown {
  if (!(thrown instanceof Error)) return thrown
  const { name, message, stack, cause } = thrown
  // The copy inherits from the original, so `instanceof Error` still holds and further fields can
  // be read through it. Its own `__sentry_captured__` hides the mark that a console capture left
  // on the original, and stays writable so that the client can mark the copy in turn. Name,
  // message, stack and cause are set as plain values because inherited getters, such as those of
  // DOMException, throw when called on an object that is not a real instance.
  return Object.defineProperties(Object.create(thrown) as Error, {
    __sentry_captured__: { value: false, writable: true, configurable: true },
    name: { value: name },
    message: { value: message },
    stack: { value: stack },
    cause: { value: cause },
  })
}
