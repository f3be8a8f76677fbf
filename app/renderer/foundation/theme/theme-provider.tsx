import {
  createContext,
  type ReactNode,
  useContext,
  useLayoutEffect,
  useMemo,
  useSyncExternalStore,
} from 'react'

import { THEME_ATTRIBUTE, type ThemePreference } from './theme-boot-script.ts'
import {
  readThemePreference,
  setThemePreference,
  subscribeSystemTheme,
  subscribeThemePreference,
  systemThemeOf,
} from './theme-preference.ts'

export type ResolvedTheme = 'light' | 'dark'

export type ThemeContextValue = {
  theme: ThemePreference
  resolvedTheme: ResolvedTheme
  systemTheme: ResolvedTheme
  forcedTheme?: ResolvedTheme
  themes: readonly ResolvedTheme[]
  setTheme: (theme: ThemePreference) => void
}

const THEMES: readonly ResolvedTheme[] = ['light', 'dark']

const ThemeContext = createContext<ThemeContextValue>({
  theme: 'light',
  resolvedTheme: 'light',
  systemTheme: 'light',
  themes: THEMES,
  setTheme: () => {},
})

export type ThemeProviderProps = {
  defaultTheme?: ThemePreference
  /** The preference that a prerendered page was made with. */
  initialTheme?: ThemePreference
  forcedTheme?: ResolvedTheme
  disableTransitionOnChange?: boolean
  children: ReactNode
}

export function ThemeProvider({
  defaultTheme = 'light',
  initialTheme = defaultTheme,
  forcedTheme,
  disableTransitionOnChange = false,
  children,
}: ThemeProviderProps) {
  const theme = useSyncExternalStore(
    subscribeThemePreference,
    () => readThemePreference() ?? defaultTheme,
    () => initialTheme,
  )
  const systemTheme = useSyncExternalStore<ResolvedTheme>(
    subscribeSystemTheme,
    systemThemeOf,
    () => 'light',
  )
  const resolvedTheme = forcedTheme ?? (theme === 'system' ? systemTheme : theme)

  useLayoutEffect(() => {
    const root = document.documentElement
    if (root.getAttribute(THEME_ATTRIBUTE) === resolvedTheme) return
    if (disableTransitionOnChange) suppressTransitionsOnce()
    root.setAttribute(THEME_ATTRIBUTE, resolvedTheme)
    root.style.colorScheme = resolvedTheme
  }, [resolvedTheme, disableTransitionOnChange])

  const value = useMemo(
    () => ({
      theme,
      resolvedTheme,
      systemTheme,
      forcedTheme,
      themes: THEMES,
      setTheme: setThemePreference,
    }),
    [theme, resolvedTheme, systemTheme, forcedTheme],
  )
  return <ThemeContext value={value}>{children}</ThemeContext>
}

export function useTheme(): ThemeContextValue {
  return useContext(ThemeContext)
}

/** The mode that pickers show and set: what "system" means at the moment, never a forced theme. */
export function useColorMode() {
  const context = useTheme()
  const deciding = context.theme === 'system' ? context.resolvedTheme : context.theme
  const colorMode: ResolvedTheme = deciding === 'dark' ? 'dark' : 'light'
  const setColorMode = (mode: ResolvedTheme) => context.setTheme(mode)
  return { ...context, colorMode, setColorMode }
}

function suppressTransitionsOnce(): void {
  const style = document.createElement('style')
  style.textContent = '*, *::before, *::after { transition: none !important }'
  document.head.append(style)
  // Reading a computed style makes the browser apply the rule before the theme changes.
  void getComputedStyle(document.body).opacity
  requestAnimationFrame(() => style.remove())
}
