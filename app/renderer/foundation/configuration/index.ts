export {
  type AppConfig,
  appEnvironment,
  appTarget,
  featureHomePath,
  getAppConfig,
  hasFeature,
} from './app-config.ts'
export { readBuildEnv } from './build-environment.ts'
export {
  INSTAGRAM_AUTH_SCOPES,
  parseSocialAuthMessage,
  TIKTOK_AUTH_SCOPES,
} from './social-authorization.ts'
export { FALLBACK_LOCALE, isSupportedLocale, type Locale, SUPPORTED_LOCALES } from './locales.ts'
export { cdnUrlOf, PRODUCT_NAME } from './product.ts'
