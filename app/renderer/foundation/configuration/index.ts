export {
  type AppConfig,
  type AppEnvironment,
  type AppTarget,
  appEnvironment,
  appTarget,
  featureHomePath,
  getAppConfig,
  hasFeature,
} from './app-config.ts'
export {
  type BuildKey,
  type Feature,
  InvalidEnvironmentError,
  KNOWN_FEATURES,
  readBuildEnv,
} from './build-environment.ts'
export {
  INSTAGRAM_AUTH_SCOPES,
  parseSocialAuthMessage,
  type SocialAuthMessage,
  TIKTOK_AUTH_SCOPES,
} from './social-authorization.ts'
export { FALLBACK_LOCALE, isSupportedLocale, type Locale, SUPPORTED_LOCALES } from './locales.ts'
export { cdnUrlOf, joinUrlPath, PRODUCT_NAME } from './product.ts'
