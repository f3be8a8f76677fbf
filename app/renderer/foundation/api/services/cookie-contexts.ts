import type { AppConfig } from '../../configuration/index.ts'
import type { CookieStore } from '../cookie-store.ts'

const HACK_COOKIE_MAX_AGE = 3_600
/** A hundred years. */
const LOCALE_COOKIE_MAX_AGE = 3_153_600_000

export function createLocaleContext(config: AppConfig, cookie: CookieStore) {
  return {
    persistLocale({ locale }: { locale: string }): void {
      cookie.set(config.LOCALE_COOKIE, locale, { path: '/', maxAge: LOCALE_COOKIE_MAX_AGE })
    },
  }
}

/** The value that rides along with every request while an administrator has it set. */
export function createAdminContext(config: AppConfig, cookie: CookieStore) {
  return {
    setHack({ hack }: { hack: string }): void {
      if (!hack) return
      cookie.set(config.HACK_COOKIE_NAME, hack, { path: '/', maxAge: HACK_COOKIE_MAX_AGE })
    },
    getHack: (): string | undefined => cookie.get(config.HACK_COOKIE_NAME),
    clearHack: (): void => cookie.remove(config.HACK_COOKIE_NAME, { path: '/' }),
  }
}
