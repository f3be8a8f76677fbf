/*
 * Shows a plus button whose dropdown offers upload, record and import, narrowed by the host's
 * options, the screen size and a search text. Opening by pointer or by keyboard passes through
 * `changeOpen`, which can refuse with a toast. The search field sits inside the menu, so most of
 * its key presses have to be kept from the menu's own key handling.
 */
import { CircleDotIcon, ImportIcon, PlusIcon, SearchIcon, UploadIcon } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
  IconButton,
  showToast,
  useIsBelowDesktop,
  useIsPhone,
} from '../../../design-system/index.ts'

/**
 * The order here is the order on screen, and each id doubles as a translation key under
 * `home.plus`. `as const` keeps the ids literal, which `PlusMenuItemId` is derived from.
 */
const PLUS_MENU_ITEMS = [
  { id: 'upload', ItemIcon: UploadIcon },
  { id: 'record', ItemIcon: CircleDotIcon },
  { id: 'import', ItemIcon: ImportIcon },
] as const

/** These still reach the menu from its search field, so that the keyboard is never caught there. */
const MENU_KEYS = ['Escape', 'ArrowDown', 'ArrowUp', 'Tab']
/**
 * Keys that open the menu from its focused button; the rest are left to the trigger.
 */
const OPENING_KEYS = ['Enter', ' ', 'ArrowDown', 'ArrowUp']

export type PlusMenuItemId = (typeof PLUS_MENU_ITEMS)[number]['id']

export type PlusMenuProps = {
  onSelect: (id: PlusMenuItemId) => void
  options?: readonly PlusMenuItemId[]
  /** While it is set, the button shows it and opens nothing. */
  blockedNotice?: string | null
}

export function PlusMenu({ onSelect, options, blockedNotice }: PlusMenuProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home.plus' })
  const isCompact = useIsBelowDesktop()
  const isPhone = useIsPhone()
  const [isOpen, setOpen] = useState(false)
  const [search, setSearch] = useState('')
  // The search is matched against the translated label, not the id: " IMP " becomes "imp" and
  // finds "Import". An empty search is part of any label and so hides nothing. Recording is
  // dropped below desktop width even if the host lists it.
  const items = PLUS_MENU_ITEMS.filter(
    ({ id }) => (options?.includes(id) ?? true) && !(isCompact && id === 'record'),
  ).filter(({ id }) => t(id).toLowerCase().includes(search.trim().toLowerCase()))

  function changeOpen(open: boolean): void {
    // Returns before any state changes, so the menu stays closed. Closing is not blocked, even if
    // the notice appears while the menu is open.
    if (open && blockedNotice) return void showToast({ status: 'info', title: blockedNotice })
    setOpen(open)
    // Cleared on opening as well as closing, so a menu starts unfiltered.
    setSearch('')
  }

  /** A menu that opens itself by keyboard puts the focus on its first entry, not in the search field. */
  function openByKeyboard(event: KeyboardEvent): void {
    // Phones have no search field to focus, so the trigger's own behaviour is kept there, as it is
    // for a menu that is already open.
    if (isPhone || isOpen || !OPENING_KEYS.includes(event.key)) return
    // This runs in the capture phase, so stopping the event here keeps the trigger's own key
    // handler from opening the menu too.
    event.preventDefault()
    event.stopPropagation()
    changeOpen(true)
  }

  return (
    <DropdownMenu modal={false} open={isOpen} onOpenChange={changeOpen}>
      <DropdownMenuTrigger asChild onKeyDownCapture={openByKeyboard}>
        <IconButton size="sm" shape="pill" aria-label={t('label')}>
          <PlusIcon
            className={cn('transition-transform duration-200 ease-standard', isOpen && 'rotate-45')}
          />
        </IconButton>
      </DropdownMenuTrigger>
      <DropdownMenuContent sideOffset={8} className="w-56">
        {!isPhone && <MenuSearch label={t('search')} value={search} onValueChange={setSearch} />}
        {items.map(({ id, ItemIcon }) => (
          <DropdownMenuItem key={id} onSelect={() => onSelect(id)}>
            <ItemIcon aria-hidden className="text-on-surface-muted" />
            {t(id)}
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

type MenuSearchProps = { label: string; value: string; onValueChange: (text: string) => void }

/**
 * A letter typed in the field would otherwise bubble up to the menu, which may take it as a jump
 * to an entry. With "i" the event ends here; with "ArrowDown" it goes on and moves the focus into
 * the list.
 */
function keepFromMenu(event: KeyboardEvent): void {
  if (!MENU_KEYS.includes(event.key)) event.stopPropagation()
}

/**
 * Takes the focus as it mounts with the menu's content. The text is held by `PlusMenu`, which has
 * to filter by it and clear it.
 */
function MenuSearch({ label, value, onValueChange }: MenuSearchProps) {
  return (
    <div className="-mx-1 -mt-1 mb-1 flex items-center gap-2 border-b border-outline px-3.5 last:-mb-1 last:border-0">
      <SearchIcon aria-hidden className="size-4 shrink-0 text-on-surface-muted" />
      <input
        autoFocus
        aria-label={label}
        placeholder={label}
        value={value}
        onChange={(event) => onValueChange(event.target.value)}
        onKeyDown={keepFromMenu}
        className="h-10 min-w-0 flex-1 text-body-2 outline-none placeholder:text-on-surface-muted"
      />
    </div>
  )
}
