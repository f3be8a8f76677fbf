import { toError } from './error-details.ts'

export type ErrorReportLevel = 'fatal' | 'error' | 'warning' | 'info' | 'log' | 'debug'

export type ErrorReport = ({ error: unknown } | { message: string }) & {
  level?: ErrorReportLevel
  tags?: Readonly<Record<string, string>>
  fingerprint?: readonly string[]
  contexts?: Readonly<Record<string, Record<string, unknown>>>
  extra?: Readonly<Record<string, unknown>>
  user?: Readonly<Record<string, unknown>>
}

/** The signed-in person as the error-reporting service knows them. */
export type ReportedUser = Readonly<Record<string, string | undefined>>

export type ErrorService = {
  send: (report: ErrorReport) => void
  setUser: (user: ReportedUser | null) => void
  release: () => string | undefined
  /** What finds this page's traces and reports at the service. */
  identifiers: () => Readonly<Record<string, string | undefined>>
}

export const REPORTED_PREFIX = '[reported] '

let service: ErrorService | undefined
let currentUser: ReportedUser | null = null
const sharedContexts = new Map<string, () => Record<string, unknown>>()

export function setErrorService(next: ErrorService): void {
  service = next
  service.setUser(currentUser)
}

export function setReportedUser(user: ReportedUser | null): void {
  currentUser = user
  service?.setUser(user)
}

export const reportRelease = () => service?.release()

export const reportIdentifiers = () => service?.identifiers()

/** Every later report carries this context, read as it is sent. */
export function setReportContext(name: string, read: () => Record<string, unknown>): void {
  sharedContexts.set(name, read)
}

export function readSharedContexts(): Record<string, Record<string, unknown>> {
  return Object.fromEntries([...sharedContexts].map(([name, read]) => [name, read()]))
}

/** The one way to report a failure: to the console and, once it runs, to the service. */
export function reportError(report: ErrorReport): void {
  try {
    writeToConsole(report)
    service?.send(report)
  } catch (failure) {
    console.warn('A failure could not be reported', failure)
  }
}

type RenderErrorPlace = {
  location: { pathname: string }
  pattern: string
  errorInfo?: { componentStack?: string | null }
}

export function reportRouteRenderError(
  error: unknown,
  { location, pattern, errorInfo }: RenderErrorPlace,
): void {
  // Loaders and actions fail with answers as well, which are no faults.
  if (!errorInfo) return
  reportError({
    error: toError(error),
    tags: { route: pattern, error_source: 'route-render' },
    contexts: {
      route: {
        pathname: location.pathname,
        componentStack: errorInfo.componentStack ?? null,
      },
    },
  })
}

/** The renderer would write errors to the console that a boundary has already dealt with. */
export function ignoreCaughtError(): void {}

function writeToConsole(report: ErrorReport): void {
  const tags = Object.entries(report.tags ?? {}).map(([name, value]) => `${name}=${value}`)
  const line = REPORTED_PREFIX + reportText(report) + (tags.length ? ` (${tags.join(' ')})` : '')
  const records = { ...report.contexts, ...(report.extra && { extra: report.extra }) }
  const details = [
    ...('error' in report ? [report.error] : []),
    ...(Object.keys(records).length > 0 ? [records] : []),
  ]
  console[consoleMethodOf(report.level)](line, ...details)
}

function reportText(report: ErrorReport): string {
  if ('message' in report) return report.message
  const { error } = report
  return error instanceof Error ? `${error.name}: ${error.message}` : String(error)
}

function consoleMethodOf(level: ErrorReportLevel | undefined): 'error' | 'warn' | 'info' {
  if (level === 'warning') return 'warn'
  return level === 'info' || level === 'log' || level === 'debug' ? 'info' : 'error'
}
