export { themeBootScript, type ThemePreference } from './theme-boot-script.ts'
export { type ResolvedTheme, ThemeProvider, useColorMode, useTheme } from './theme-provider.tsx'
export { useThemeOptions } from './use-theme-options.ts'
