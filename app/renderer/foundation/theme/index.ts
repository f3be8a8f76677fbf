export { themeBootScript, type ThemePreference } from './theme-boot-script.ts'
export { readThemePreference, setThemePreference } from './theme-preference.ts'
export { type ResolvedTheme, ThemeProvider, useColorMode, useTheme } from './theme-provider.tsx'
export { type ThemeOption, useThemeOptions } from './use-theme-options.ts'
