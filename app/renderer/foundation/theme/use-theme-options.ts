import { type LucideIcon, MoonIcon, SunIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { ResolvedTheme } from './theme-provider.tsx'

export type ThemeOption = { value: ResolvedTheme; label: string; Drawing: LucideIcon }

/** Following the system is honoured where it was stored, yet never offered. */
export function useThemeOptions(): ThemeOption[] {
  const { t } = useTranslation()
  return [
    { value: 'light', label: t('layout:user_menu.theme_light'), Drawing: SunIcon },
    { value: 'dark', label: t('layout:user_menu.theme_dark'), Drawing: MoonIcon },
  ]
}
