export { toError } from './error-details.ts'
export {
  ignoreCaughtError,
  reportError,
  reportIdentifiers,
  reportRelease,
  reportRouteRenderError,
  setReportContext,
  setReportedUser,
} from './report-error.ts'
export { installStaleBuildReloadGuard } from './stale-build.ts'
export { startErrorReporting } from './start-error-reporting.ts'
