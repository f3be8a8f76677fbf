/*
 * Builds the theme and language submenus of a dropdown menu. Both read the current value and the
 * options from hooks, tick the option that equals the current value, and pass a choice straight to
 * the setter. No choice is stored here, so a tick moves only when the hook returns a new value.
 */
import { LanguagesIcon, MoonIcon, SunIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  DropdownMenuCheckItem,
  DropdownMenuLabel,
  DropdownMenuPortal,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
} from '../../design-system/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { useColorMode, useThemeOptions } from '../../foundation/theme/index.ts'
import { useChangeLocale, useLanguageOptions } from '../language/index.ts'

export function ThemeSubmenu() {
  const { t } = useTranslation('layout')
  // The value 'dark' alone gives the moon as the submenu's icon; every other mode gives the sun.
  const { colorMode, setColorMode } = useColorMode()
  const options = useThemeOptions()
  return (
    <PreferenceSubmenu
      icon={colorMode === 'dark' ? <MoonIcon /> : <SunIcon />}
      label={t('user_menu.theme')}
    >
      {options.map(({ value, label, Drawing }) => (
        <DropdownMenuCheckItem
          key={value}
          checked={value === colorMode}
          onCheckedChange={() => setColorMode(value)}
        >
          <Drawing />
          {label}
        </DropdownMenuCheckItem>
      ))}
    </PreferenceSubmenu>
  )
}

export function LanguageSubmenu() {
  const { t } = useTranslation('layout')
  // Option values must be written exactly as this hook returns the locale, since the tick comes
  // from a strict comparison: a mismatch leaves no language ticked.
  const current = useAppLocale()
  const options = useLanguageOptions()
  const changeLocale = useChangeLocale()
  return (
    <PreferenceSubmenu icon={<LanguagesIcon />} label={t('user_menu.language')}>
      {options.map(({ value, label }) => (
        <DropdownMenuCheckItem
          key={value}
          checked={value === current}
          onCheckedChange={() => changeLocale(value)}
        >
          {label}
        </DropdownMenuCheckItem>
      ))}
    </PreferenceSubmenu>
  )
}

/**
 * The frame both submenus share. The label appears twice, on the row that opens the submenu and as
 * the heading above the items.
 */
function PreferenceSubmenu({
  icon,
  label,
  children,
}: {
  icon: ReactNode
  label: string
  children: ReactNode
}) {
  return (
    <DropdownMenuSub>
      <DropdownMenuSubTrigger>
        {icon}
        {label}
      </DropdownMenuSubTrigger>
      <DropdownMenuPortal>
        <DropdownMenuSubContent className="w-64">
          <DropdownMenuLabel>{label}</DropdownMenuLabel>
          {children}
        </DropdownMenuSubContent>
      </DropdownMenuPortal>
    </DropdownMenuSub>
  )
}
