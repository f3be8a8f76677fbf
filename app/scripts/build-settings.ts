/*
 * Turns environment variables into the values fixed in the built application. An unset variable
 * becomes an empty string, and `Required` makes the compiler demand an entry here for each field
 * of `BuildValues`. Of CSC_LINK only whether it is set goes in, not its content.
 */
import type { BuildValues } from '../src/main/build-values.ts'

/**
 * Fits `process.env` as well as a plain object.
 */
export type BuildSettings = Record<string, string | undefined>

/** The running application reads no environment: what it needs to know is fixed here. */
export const buildValuesOf = (environment: BuildSettings): Required<BuildValues> => ({
  webUrl: environment.VITE_WEB_URL ?? '',
  apiBase: environment.VITE_API_BASE ?? '',
  cdnBaseUrl: environment.VITE_CDN_BASE_URL ?? '',
  errorReportDsn: environment.VITE_ERROR_REPORT_DSN ?? '',
  googleDesktopClientId: environment.GOOGLE_DESKTOP_CLIENT_ID ?? '',
  googleDesktopClientSecret: environment.GOOGLE_DESKTOP_CLIENT_SECRET ?? '',
  isMacBuildSigned: environment.CSC_LINK ? 'true' : '',
  minimumVersionUrl: environment.MINIMUM_VERSION_URL ?? '',
  updateFeedUrl: environment.UPDATE_FEED_URL ?? '',
  codeHostUrl: environment.CODE_HOST_URL ?? '',
  googleAuthorizationUrl: environment.GOOGLE_AUTHORIZATION_URL ?? '',
  googleTokenUrl: environment.GOOGLE_TOKEN_URL ?? '',
})
