/*
 * Draws the list of the settings, which serves both the dialog and the settings pages. Given
 * onSelectPage, its page entries are buttons that report the choice to the parent; without it they
 * are links. The open page is not kept here but comes in as activePage. Theme, language and
 * logging out have no page and work from their rows directly.
 */
import {
  ChevronRightIcon,
  CircleHelpIcon,
  LanguagesIcon,
  LinkIcon,
  LogOutIcon,
  MoonIcon,
  SunIcon,
} from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { cn, SettingsGroup, useIsPhone } from '../../design-system/index.ts'
import { useAppLocale, useAppPaths } from '../../foundation/locale/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { useColorMode, useThemeOptions } from '../../foundation/theme/index.ts'
import { useLogOut } from '../../shell/log-out.tsx'
import { PhoneCredits } from '../credits/index.ts'
import { useChangeLocale, useLanguageOptions } from '../language/index.ts'
import { OptionRow, type SettingsPage, SettingsRow, UserAvatar } from '../settings-kit/index.ts'

export type SettingsNavigationProps = {
  /**
   * When undefined, no entry is marked as open.
   */
  activePage?: SettingsPage
  /** Without it the entries are links to the settings' own addresses. */
  onSelectPage?: (page: SettingsPage) => void
}

export function SettingsNavigation({ activePage, onSelectPage }: SettingsNavigationProps) {
  const { t } = useTranslation()
  const { logOut, logOutQuestion } = useLogOut()
  const { settingsConnections, settingsHelp } = useAppPaths()
  const isPhone = useIsPhone()
  // Gives an entry either onClick or href and not both, because SettingsRow becomes a link as soon
  // as href is set and then leaves onClick out. With replace, moving between pages does not pile
  // up steps for the back button.
  const entryOf = (page: SettingsPage, href: string) => ({
    isActive: page === activePage,
    ...(onSelectPage ? { onClick: () => onSelectPage(page) } : { href, replace: true }),
  })
  return (
    <nav aria-label={t('layout:user_menu.settings')} className="flex flex-col gap-3">
      <AccountHeader activePage={activePage} onSelectPage={onSelectPage} />
      {isPhone && (
        <PhoneCredits className="rounded-extra-large border border-outline bg-surface p-3.5 dark:bg-surface-variant" />
      )}
      <SettingsGroup>
        <SettingsRow
          icon={<LinkIcon />}
          label={t('settings:menu.my_connections')}
          {...entryOf('connections', settingsConnections)}
        />
        <SettingsRow
          icon={<CircleHelpIcon />}
          label={t('layout:sidebar.help')}
          {...entryOf('help', settingsHelp)}
        />
      </SettingsGroup>
      <SettingsGroup>
        <ThemeRow />
        <LanguageRow />
      </SettingsGroup>
      <SettingsGroup>
        <SettingsRow icon={<LogOutIcon />} label={t('layout:user_menu.logout')} onClick={logOut} />
        {logOutQuestion}
      </SettingsGroup>
    </nav>
  )
}

/**
 * Leads to the account page and follows the same rule as the other entries: a button with a
 * handler, a link without one. It sets aria-current itself, as SettingsRow does, because
 * SettingsModal looks for that attribute to find the entry that gets the first focus.
 */
function AccountHeader({ activePage, onSelectPage }: SettingsNavigationProps) {
  const { t } = useTranslation('settings')
  const { user } = useUser()
  const { settingsAdvanced } = useAppPaths()
  const isActive = activePage === 'account'
  const header = {
    'aria-current': isActive ? ('page' as const) : undefined,
    className: cn(
      'focus-ring hover-overlay flex items-center gap-3 rounded-extra-large p-2.5 text-left',
      isActive && 'bg-neutral-container',
    ),
  }
  // An empty username counts as missing, so the default name replaces it too.
  const person = (
    <>
      <UserAvatar className="size-10" />
      <span className="min-w-0 flex-1">
        <span className="block truncate text-body-2 font-semibold">
          {user?.username || t('menu.default_user')}
        </span>
        <span className="block truncate text-caption text-on-surface-muted">{user?.email}</span>
      </span>
    </>
  )
  if (onSelectPage) {
    return (
      <button type="button" onClick={() => onSelectPage('account')} {...header}>
        {person}
      </button>
    )
  }
  return (
    <Link to={settingsAdvanced} replace {...header}>
      {person}
      <ChevronRightIcon aria-hidden className="size-4 text-on-surface-muted" />
    </Link>
  )
}

function ThemeRow() {
  const { t } = useTranslation('layout')
  const { colorMode, setColorMode } = useColorMode()
  // OptionRow is given rendered icons, so each option's Drawing component is taken out and
  // rendered here, while its other fields pass through unchanged.
  const options = useThemeOptions().map(({ Drawing, ...option }) => ({
    ...option,
    icon: <Drawing />,
  }))
  // The sun stands for any mode other than 'dark'.
  return (
    <OptionRow
      icon={colorMode === 'dark' ? <MoonIcon /> : <SunIcon />}
      label={t('user_menu.theme')}
      options={options}
      value={colorMode}
      onSelect={setColorMode}
    />
  )
}

/**
 * The hooks are called right inside the props. That keeps to the rules of hooks because they run
 * on every render and in the same order, so none of them may be moved behind a condition.
 */
function LanguageRow() {
  const { t } = useTranslation('layout')
  return (
    <OptionRow
      icon={<LanguagesIcon />}
      label={t('user_menu.language')}
      options={useLanguageOptions()}
      value={useAppLocale()}
      onSelect={useChangeLocale()}
    />
  )
}
