export type ThemePreference = 'light' | 'dark' | 'system'

/** Names both the cookie and the local storage entry. */
export const THEME_STORAGE_KEY = 'theme'
export const THEME_ATTRIBUTE = 'data-theme'
export const SYSTEM_SCHEME_QUERY = '(prefers-color-scheme: dark)'
export const THEME_COOKIE_PATTERN = new RegExp(
  `(?:^|;\\s*)${THEME_STORAGE_KEY}=(light|dark|system)(?:;|$)`,
)
export const THEME_VALUE_PATTERN = /^(?:light|dark|system)$/

/** The text of an inline script that gives the root element its theme before anything is painted. */
export function themeBootScript(defaultPreference: ThemePreference = 'light'): string {
  const key = JSON.stringify(THEME_STORAGE_KEY)
  return `(function () {
  try {
    var cookie = document.cookie.match(${THEME_COOKIE_PATTERN})
    var stored = null
    try { stored = localStorage.getItem(${key}) } catch (error) {}
    var preference = cookie ? cookie[1] : ${THEME_VALUE_PATTERN}.test(stored) ? stored : ${JSON.stringify(defaultPreference)}
    var systemTheme = matchMedia(${JSON.stringify(SYSTEM_SCHEME_QUERY)}).matches ? 'dark' : 'light'
    var theme = preference === 'system' ? systemTheme : preference
    document.documentElement.setAttribute(${JSON.stringify(THEME_ATTRIBUTE)}, theme)
    document.documentElement.style.colorScheme = theme
  } catch (error) {}
})()`
}
