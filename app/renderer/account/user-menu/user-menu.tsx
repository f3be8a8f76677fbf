/*
 * Renders the account button and the dropdown behind it: who is signed in, credits usage,
 * settings, theme, language, help and logging out. Its entries open a settings page, change a
 * preference in a submenu or start logging out. User fields are read with optional chaining, so
 * the menu also renders while there is no user.
 */
import { CircleHelpIcon, LogOutIcon, SettingsIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
} from '../../design-system/index.ts'
import { CreditsUsage, useCredits } from '../../features/credits/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { useLogOut } from '../../shell/log-out.tsx'
import { useOpenSettings } from '../settings-dialog-provider.tsx'
import { type SettingsPage, trackSettingsViewed, UserAvatar } from '../settings-kit/index.ts'
import { LanguageSubmenu, ThemeSubmenu } from './preference-submenus.tsx'

/** The signed-in person at the foot of the sidebar, with what concerns only them. */
export function UserMenu({ isCollapsed }: { isCollapsed: boolean }) {
  const { t } = useTranslation('layout')
  const { user } = useUser()
  // The question is an element to place in the tree. It sits outside the menu content below, so it
  // does not depend on that content staying mounted once an item is selected.
  const { logOut, logOutQuestion } = useLogOut()
  const open = useOpenSettings()
  // Opens a page and reports the view. The usage entry calls open directly, so that way in sends
  // no event from here.
  const openSettings = (page: SettingsPage) => {
    open(page)
    trackSettingsViewed(page)
  }

  // The menu is not modal, which leaves the rest of the page usable while it is open. In a
  // collapsed sidebar the name shrinks to no width and fades but stays in the document, so the
  // button keeps its text for screen readers.
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger className="focus-ring hover-overlay flex w-full items-center gap-2.5 rounded-large p-1.5 text-left text-body-2 font-medium">
        <UserAvatar className="size-7.5" />
        <span
          className={cn(
            'min-w-0 truncate transition-opacity duration-200',
            isCollapsed && 'w-0 opacity-0',
          )}
        >
          {user?.username}
        </span>
      </DropdownMenuTrigger>
      <DropdownMenuContent side="top" className="w-81">
        <UserMenuHeader />
        <UsageEntry onSelect={() => open('account')} />
        <DropdownMenuItem onSelect={() => openSettings('account')}>
          <SettingsIcon />
          {t('user_menu.settings')}
        </DropdownMenuItem>
        <ThemeSubmenu />
        <LanguageSubmenu />
        <DropdownMenuItem onSelect={() => openSettings('help')}>
          <CircleHelpIcon />
          {t('sidebar.help')}
        </DropdownMenuItem>
        <DropdownMenuSeparator />
        <DropdownMenuItem className="text-error" onSelect={logOut}>
          <LogOutIcon />
          {t('user_menu.logout')}
        </DropdownMenuItem>
      </DropdownMenuContent>
      {logOutQuestion}
    </DropdownMenu>
  )
}

function UserMenuHeader() {
  const { user } = useUser()
  // The wrapper needs min-w-0 for the two lines to be cut off: a flex item does not otherwise
  // shrink below the width of its text.
  return (
    <>
      <div className="flex items-center gap-3 px-2.5 py-2">
        <UserAvatar className="size-8" />
        <div className="min-w-0 text-body-2">
          <p className="truncate font-bold">{user?.username}</p>
          <p className="truncate text-on-surface-muted">{user?.email}</p>
        </div>
      </div>
      <DropdownMenuSeparator />
    </>
  )
}

function UsageEntry({ onSelect }: { onSelect: () => void }) {
  const { isCreditsOn, isLoading } = useCredits()
  // The entry stays while credits are loading, even if isCreditsOn is still false, and goes only
  // when loading has ended with credits off. Its separator goes with it, so no second line is left
  // under the header.
  if (!isCreditsOn && !isLoading) return null
  return (
    <>
      <DropdownMenuItem className="h-auto py-2.5" onSelect={onSelect}>
        <CreditsUsage className="w-full" />
      </DropdownMenuItem>
      <DropdownMenuSeparator />
    </>
  )
}
