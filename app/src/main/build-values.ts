/** Texts that the build fixed in the application. A missing value is absent or the empty text. */
export type BuildValues = {
  readonly webUrl?: string
  readonly apiBase?: string
  readonly cdnBaseUrl?: string
  readonly errorReportDsn?: string
  readonly googleDesktopClientId?: string
  readonly googleDesktopClientSecret?: string
  readonly isMacBuildSigned?: string
  readonly minimumVersionUrl?: string
  readonly updateFeedUrl?: string
  readonly codeHostUrl?: string
  readonly googleAuthorizationUrl?: string
  readonly googleTokenUrl?: string
}

declare const KAVRIX_BUILD_VALUES: BuildValues | undefined

export const bakedBuildValues = (): BuildValues =>
  typeof KAVRIX_BUILD_VALUES === 'undefined' ? {} : KAVRIX_BUILD_VALUES

export const emptyAsMissing = (value: unknown): unknown => (value === '' ? undefined : value)
