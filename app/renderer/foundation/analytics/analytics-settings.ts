/*
 * Gathers the ids and tokens of the outside services from the build environment into one settings
 * object.
 */
import { readBuildEnv } from '../configuration/index.ts'

/** An empty id or token switches its service off. */
export type AnalyticsSettings = {
  productAnalyticsToken: string
  googleAnalyticsId: string
  googleAnalyticsDebug: boolean
  googleTagManagerId: string
  consentGroupId: string
  cookieBannerEnabled: boolean
  sessionAnalyticsToken: string
  affiliateAccountId: string
}

/**
 * An unset variable becomes an empty text, which the users of these settings read as "off". Both
 * flags are fixed to false, so the consent banner is not injected with these settings. Every call
 * builds a new object, and effects that depend on it see a change.
 */
export function analyticsSettingsOf(): AnalyticsSettings {
  return {
    productAnalyticsToken: readBuildEnv('VITE_PRODUCT_ANALYTICS_TOKEN') ?? '',
    googleAnalyticsId: readBuildEnv('VITE_GOOGLE_ANALYTICS_ID') ?? '',
    googleAnalyticsDebug: false,
    googleTagManagerId: readBuildEnv('VITE_GOOGLE_TAG_MANAGER_ID') ?? '',
    consentGroupId: readBuildEnv('VITE_CONSENT_GROUP_ID') ?? '',
    cookieBannerEnabled: false,
    sessionAnalyticsToken: readBuildEnv('VITE_SESSION_ANALYTICS_TOKEN') ?? '',
    affiliateAccountId: readBuildEnv('VITE_AFFILIATE_ACCOUNT_ID') ?? '',
  }
}
