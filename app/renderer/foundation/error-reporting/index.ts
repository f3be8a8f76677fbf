export { describeError, type ErrorDetails, errorDetails, toError } from './error-details.ts'
export {
  type ErrorReport,
  type ErrorReportLevel,
  ignoreCaughtError,
  reportError,
  type ReportedUser,
  reportIdentifiers,
  reportRelease,
  reportRouteRenderError,
  setReportContext,
  setReportedUser,
} from './report-error.ts'
export { installStaleBuildReloadGuard } from './stale-build.ts'
export { startErrorReporting } from './start-error-reporting.ts'
