/*
 * Turns the checked build values into the settings the application reads and fills the gaps with
 * defaults. getAppConfig parses on first use and keeps the result, which the feature helpers then
 * read. appConfigOf depends on its arguments alone: it builds the common settings and, for
 * production, lays a few overrides on top. The names of a target or an environment are read
 * separately, and an unknown one falls back to a fixed choice.
 */
import {
  type BuildEnvironment,
  type Feature,
  parseBuildEnvironment,
  rawBuildEnvironment,
  readBuildEnv,
} from './build-environment.ts'

/**
 * No field is optional, so readers need no check for undefined; a new field needs its value or
 * fallback in buildAppConfig.
 */
export type AppConfig = {
  CDN_BASE_URL: string
  STATIC_ASSETS_BASE: string
  FONT_STYLESHEET_BASE: string
  FEATURES: readonly Feature[]
  API_BASE: string
  AUTH_BASE_URL: string
  ENGINE_SESSIONS_URL: string
  WEB_URL: string
  SUPPORT_EMAIL: string
  OAUTH_RELAY_BASE: string
  GOOGLE_CLIENT_ID: string
  GOOGLE_ANALYTICS_ID: string
  TWITCH_CLIENT_ID: string
  TIKTOK_CLIENT_ID: string
  INSTAGRAM_CLIENT_ID: string
  SESSION_ACCESS_TOKEN_COOKIE_NAME: string
  SESSION_REFRESH_TOKEN_COOKIE_NAME: string
  SESSION_TOKEN_COOKIE_NAME: string
  LOCALE_COOKIE: string
  HACK_COOKIE_NAME: string
  INTERNAL_EMAIL_DOMAINS: readonly string[]
  INTERNAL_ACCOUNT_EMAILS: readonly string[]
}

export type AppTarget = 'web' | 'desktop'
export type AppEnvironment = 'development' | 'preview' | 'production'

/**
 * Applies only when VITE_FEATURES is absent. A list that holds nothing but blanks is present and
 * switches these off too. credits is a known feature but has to be named to be on.
 */
const DEFAULT_FEATURES: readonly Feature[] = ['assistant', 'projects']
const DEFAULT_API_BASE = 'https://service.localhost:47600/api'
const DEFAULT_STATIC_ASSETS_BASE = 'https://storage.localhost:47600/kavrix-static'
const DEFAULT_FONT_STYLESHEET_BASE = 'https://fonts.googleapis.com'
const DEFAULT_WEB_URL = 'https://service.localhost:47600'

/**
 * The order here decides, not that of the enabled features: with projects and assistant both on,
 * the home is /home. credits has no entry, so on its own it gives null.
 */
const FEATURE_HOME_PATHS: readonly (readonly [Feature, string])[] = [
  ['assistant', '/home'],
  ['projects', '/projects'],
]

let held: AppConfig | undefined

export function getAppConfig(): AppConfig {
  // A failed parse throws before the assignment, so nothing is held and the next call parses
  // again. appEnvironment gets no argument here and answers production, which brings the overrides
  // in.
  held ??= appConfigOf(parseBuildEnvironment(rawBuildEnvironment()), appEnvironment())
  return held
}

export function appConfigOf(values: BuildEnvironment, environment: AppEnvironment): AppConfig {
  const config = buildAppConfig(values)
  // The overrides are spread last, so they win over the common values of the same name.
  return environment === 'production' ? { ...config, ...productionOverrides(values) } : config
}

function buildAppConfig(values: BuildEnvironment): AppConfig {
  const apiBase = values.VITE_API_BASE ?? DEFAULT_API_BASE
  return {
    CDN_BASE_URL: values.VITE_CDN_BASE_URL,
    STATIC_ASSETS_BASE: withoutTrailingSlashes(
      values.VITE_STATIC_ASSETS_BASE ?? DEFAULT_STATIC_ASSETS_BASE,
    ),
    FONT_STYLESHEET_BASE: values.VITE_FONT_STYLESHEET_BASE ?? DEFAULT_FONT_STYLESHEET_BASE,
    FEATURES: values.VITE_FEATURES ?? DEFAULT_FEATURES,
    API_BASE: apiBase,
    AUTH_BASE_URL: `${apiBase}/authentication`,
    ENGINE_SESSIONS_URL: `${apiBase}/engine-sessions`,
    WEB_URL: values.VITE_WEB_URL ?? DEFAULT_WEB_URL,
    SUPPORT_EMAIL: values.VITE_SUPPORT_EMAIL ?? '',
    OAUTH_RELAY_BASE: values.VITE_OAUTH_RELAY_BASE ?? '',
    GOOGLE_CLIENT_ID: values.VITE_GOOGLE_CLIENT_ID ?? '',
    GOOGLE_ANALYTICS_ID: '',
    TWITCH_CLIENT_ID: values.VITE_TWITCH_CLIENT_ID ?? '',
    TIKTOK_CLIENT_ID: values.VITE_TIKTOK_CLIENT_ID ?? '',
    INSTAGRAM_CLIENT_ID: values.VITE_INSTAGRAM_CLIENT_ID ?? '',
    SESSION_ACCESS_TOKEN_COOKIE_NAME: 'access_token',
    SESSION_REFRESH_TOKEN_COOKIE_NAME: 'refresh_token',
    SESSION_TOKEN_COOKIE_NAME: 't',
    LOCALE_COOKIE: 'locale',
    HACK_COOKIE_NAME: 'kavrix_hack',
    INTERNAL_EMAIL_DOMAINS: values.VITE_INTERNAL_EMAIL_DOMAINS,
    INTERNAL_ACCOUNT_EMAILS: values.VITE_INTERNAL_ACCOUNT_EMAILS ?? [],
  }
}

/**
 * VITE_PUBLIC_WEB_URL and VITE_GOOGLE_ANALYTICS_ID take effect only through here; in the other
 * environments setting them changes nothing in the config.
 */
function productionOverrides(
  values: BuildEnvironment,
): Pick<AppConfig, 'WEB_URL' | 'GOOGLE_ANALYTICS_ID'> {
  return {
    WEB_URL: values.VITE_PUBLIC_WEB_URL ?? values.VITE_WEB_URL ?? DEFAULT_WEB_URL,
    GOOGLE_ANALYTICS_ID: values.VITE_GOOGLE_ANALYTICS_ID ?? '',
  }
}

export function hasFeature(feature: Feature): boolean {
  return getAppConfig().FEATURES.includes(feature)
}

/** Where a signed-in user starts, or null when no enabled feature has a home. */
export function featureHomePath(
  features: readonly Feature[] = getAppConfig().FEATURES,
): string | null {
  return FEATURE_HOME_PATHS.find(([feature]) => features.includes(feature))?.[1] ?? null
}

/**
 * An absent variable means desktop, but a present name other than desktop means web, so a
 * misspelled target builds as web.
 */
export function appTarget(value = readBuildEnv('VITE_BUILD_TARGET') ?? 'desktop'): AppTarget {
  return value === 'desktop' ? 'desktop' : 'web'
}

/**
 * No argument means production, while an unknown name such as moon means development.
 */
export function appEnvironment(value = 'production'): AppEnvironment {
  return value === 'preview' || value === 'production' ? value : 'development'
}

/**
 * Takes off a whole run of slashes at the end and leaves those inside the address alone.
 */
function withoutTrailingSlashes(address: string): string {
  return address.replace(/\/+$/, '')
}
