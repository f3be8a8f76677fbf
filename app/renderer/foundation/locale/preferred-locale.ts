import { createDesktopDomain, desktopPreferredLocales } from '../api/index.ts'
import { FALLBACK_LOCALE, isSupportedLocale, type Locale } from '../configuration/index.ts'

const CHOSEN = 'language'

type Page = Pick<Window, 'location' | 'history'>

let isAskedToRestart = false

/** While the page is asked whether it may start again in another language. */
export const isRestarting = (): boolean => isAskedToRestart

let isStartedAnew = false

/** Whether the page before this one ended for another language, and neither crashed nor was closed. */
export const hasRestarted = (): boolean => isStartedAnew

/**
 * Starts the page again in another language, which is stored by the page that starts: until then
 * the person may still decide to stay.
 */
export function restartIn(locale: Locale, { location }: Pick<Page, 'location'> = window): void {
  const address = new URL(location.href)
  address.searchParams.set(CHOSEN, locale)
  isAskedToRestart = true
  location.replace(address)
  isAskedToRestart = false
}

export function takeChosenLocale({ location, history }: Page = window): Locale | undefined {
  const address = new URL(location.href)
  const chosen = address.searchParams.get(CHOSEN)
  if (!isSupportedLocale(chosen)) return undefined
  address.searchParams.delete(CHOSEN)
  history.replaceState(history.state, '', address)
  isStartedAnew = true
  return chosen
}

/** Nothing outside the desktop application. */
export function preferredDesktopLocale(): Locale | null {
  const preferred = desktopPreferredLocales()
  if (!preferred) return null
  const chosen = takeChosenLocale()
  if (!chosen) return supportedLocaleOf(preferred)
  try {
    createDesktopDomain().getLocaleContext().persistLocale({ locale: chosen })
  } catch (error) {
    // In a full storage the language lasts as long as the page, which has to start all the same.
    console.warn('Failed to store the language', error)
  }
  return chosen
}

export function supportedLocaleOf(languages: readonly string[]): Locale {
  const primary = languages.map((language) => language.split('-')[0]?.toLowerCase())
  return primary.find(isSupportedLocale) ?? FALLBACK_LOCALE
}
