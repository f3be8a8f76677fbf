import { storedText } from '../stored-values/index.ts'
import {
  SYSTEM_SCHEME_QUERY,
  THEME_COOKIE_PATTERN,
  THEME_STORAGE_KEY,
  THEME_VALUE_PATTERN,
  type ThemePreference,
} from './theme-boot-script.ts'

const THEME_COOKIE_MAX_AGE = 31_536_000 // seconds: 365 days

// Where it is refused, the cookie alone keeps the choice.
const storedPreference = storedText(THEME_STORAGE_KEY)

const listeners = new Set<() => void>()

export function readThemePreference(): ThemePreference | undefined {
  return (
    preferenceOf(THEME_COOKIE_PATTERN.exec(document.cookie)?.[1]) ??
    preferenceOf(storedPreference.read())
  )
}

export function setThemePreference(preference: ThemePreference): void {
  document.cookie = `${THEME_STORAGE_KEY}=${preference}; path=/; max-age=${THEME_COOKIE_MAX_AGE}; samesite=lax`
  storedPreference.write(preference)
  for (const listener of listeners) listener()
}

export function subscribeThemePreference(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function systemThemeOf(): 'light' | 'dark' {
  return matchMedia(SYSTEM_SCHEME_QUERY).matches ? 'dark' : 'light'
}

export function subscribeSystemTheme(listener: () => void): () => void {
  const query = matchMedia(SYSTEM_SCHEME_QUERY)
  query.addEventListener('change', listener)
  return () => query.removeEventListener('change', listener)
}

function preferenceOf(value: string | null | undefined): ThemePreference | undefined {
  return value && THEME_VALUE_PATTERN.test(value) ? (value as ThemePreference) : undefined
}
