import type { BrowserOptions, ErrorEvent } from '@sentry/browser'

import { appEnvironment, readBuildEnv } from '../configuration/index.ts'
import { mediaDiagnosticsOf } from './media-diagnostics.ts'
import { prepareErrorReport } from './prepare-error-report.ts'
import { type ErrorService, setErrorService } from './report-error.ts'
import { consoleArgumentsOf } from './tagged-diagnostics.ts'
import { withoutUrlQueries } from './without-url-queries.ts'

const TRACE_SAMPLE_RATE = 0.1
const NORMALIZE_DEPTH = 8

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

function deniedScriptUrls() {
  const affiliateHost = readBuildEnv('VITE_AFFILIATE_API_URL')
  return affiliateHost
    ? [...ERROR_REPORT_DENIED_SCRIPT_URLS, affiliateHost]
    : ERROR_REPORT_DENIED_SCRIPT_URLS
}

export type ErrorReportingOptions = {
  /** The error-reporting service's project address; without one reports stay in the console. */
  address?: string
  routePatternOf: (path: string) => string
  transport?: BrowserOptions['transport']
}

type ReportingClient = typeof import('@sentry/browser')
type Integration = Exclude<BrowserOptions['defaultIntegrations'], false | undefined>[number]

export async function startErrorReporting({
  address = readBuildEnv('VITE_ERROR_REPORT_DSN'),
  routePatternOf,
  transport,
}: ErrorReportingOptions): Promise<void> {
  if (!address) return
  const client = await import('@sentry/browser')
  client.init({ ...errorReportOptions(client, address, routePatternOf), transport })
  setErrorService(errorServiceOver(client))
}

function errorReportOptions(
  client: ReportingClient,
  address: string,
  routePatternOf: (path: string) => string,
): BrowserOptions {
  return {
    dsn: address,
    environment: appEnvironment(),
    tracesSampleRate: TRACE_SAMPLE_RATE,
    normalizeDepth: NORMALIZE_DEPTH,
    // The duplicate filter takes an error that was written to the console for its later, tagged report.
    defaultIntegrations: client
      .getDefaultIntegrations({})
      .filter((integration) => integration.name !== 'Dedupe'),
    integrations: [
      client.browserTracingIntegration({
        beforeStartSpan: (span) => ({ ...span, name: routePatternOf(window.location.pathname) }),
      }),
      client.captureConsoleIntegration({ levels: ['error'] }),
      mediaDiagnosticsIntegration,
    ],
    beforeSend: prepareErrorReport,
    beforeBreadcrumb: withoutUrlQueries,
    beforeSendTransaction: withoutUrlQueries,
    ignoreErrors: ERROR_REPORT_IGNORED_MESSAGES,
    denyUrls: deniedScriptUrls(),
  }
}

const mediaDiagnosticsIntegration: Integration = {
  name: 'MediaDiagnostics',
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
      return event
    }
  },
}

function errorServiceOver(client: ReportingClient): ErrorService {
  return {
    send: (report) => {
      const { level, tags, fingerprint, contexts, extra, user } = report
      const scope = {
        level,
        tags,
        contexts,
        extra,
        user,
        fingerprint: fingerprint && [...fingerprint],
      }
      if ('message' in report) client.captureMessage(report.message, scope)
      else client.captureException(unseenCopyOf(report.error), scope)
    },
    setUser: (user) => client.setUser(user),
  }
}

/** The client sends no error object twice, yet one from the console lacks its report's tags. */
function unseenCopyOf(thrown: unknown): unknown {
  if (!(thrown instanceof Error)) return thrown
  const { name, message, stack, cause } = thrown
  return Object.defineProperties(Object.create(thrown) as Error, {
    __sentry_captured__: { value: false, writable: true, configurable: true },
    name: { value: name },
    message: { value: message },
    stack: { value: stack },
    cause: { value: cause },
  })
}
