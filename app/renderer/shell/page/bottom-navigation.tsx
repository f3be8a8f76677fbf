/*
 * Draws the fixed bar of links at the bottom of narrow windows. `BottomNavigation` goes through a
 * fixed list of destinations, works out which one is current, and hands each to `BottomNavItem`.
 * That item can also be a button and carry a count, depending on its props.
 */
import {
  CalendarDaysIcon,
  FoldersIcon,
  HouseIcon,
  type LucideIcon,
  SettingsIcon,
} from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { cn } from '../../design-system/index.ts'
import {
  SHELL_DESTINATIONS,
  useAppPaths,
  useUnlocalizedPathname,
} from '../../foundation/locale/index.ts'

/** An item with pages below its own stays active on them. */
const ITEMS = [
  { id: 'home', icon: HouseIcon, hasPagesBelow: false },
  { id: 'projects', icon: FoldersIcon, hasPagesBelow: true },
  { id: 'calendar', icon: CalendarDaysIcon, hasPagesBelow: false },
  { id: 'settings', icon: SettingsIcon, hasPagesBelow: true },
] as const

/** The navigation of narrow windows, within reach of the thumb. */
export function BottomNavigation() {
  const { t } = useTranslation('layout')
  const paths = useAppPaths()
  // Compared with `SHELL_DESTINATIONS`, which hold no language either; the links themselves use
  // the paths from `useAppPaths`.
  const current = useUnlocalizedPathname()
  return (
    <nav className="fixed [anchor-name:--bottom-navigation] inset-x-0 bottom-0 z-sticky flex h-[calc(var(--spacing-bottom-bar)+env(safe-area-inset-bottom))] border-t border-outline bg-surface-variant px-1 pb-[env(safe-area-inset-bottom)] dark:bg-background">
      {ITEMS.map(({ id, icon, hasPagesBelow }) => {
        // On a page below projects, the prefix test keeps that item active; calendar is compared
        // for equality and would not be active on a page below its own.
        const own = SHELL_DESTINATIONS[id]
        return (
          <BottomNavItem
            key={id}
            icon={icon}
            label={t(`sidebar.${id}`)}
            href={paths[id]}
            active={hasPagesBelow ? current.startsWith(own) : current === own}
          />
        )
      })}
    </nav>
  )
}

/**
 * A count of 99 is shown as it is, 100 becomes `99+`.
 */
const MAX_BADGE_COUNT = 99

/**
 * Button props without `children`, because the item builds its content from `icon` and `label`.
 */
export type BottomNavItemProps = Omit<ComponentProps<'button'>, 'children'> & {
  icon: LucideIcon
  label: string
  /**
   * Used only when there is no `onClick`; with neither, the link points to `#`.
   */
  href?: string
  active?: boolean
  /**
   * Zero, the default, shows no badge.
   */
  badgeCount?: number
  /**
   * Names the badge for screen readers, which otherwise have just the bare number.
   */
  badgeAriaLabel?: string
  iconClassName?: string
}

function BottomNavItem({
  icon: Drawing,
  label,
  href = '#',
  onClick,
  active = false,
  badgeCount = 0,
  badgeAriaLabel,
  iconClassName,
  className,
  ...rest
}: BottomNavItemProps) {
  const look = cn(
    'focus-ring flex h-full min-w-0 flex-1 flex-col items-center justify-center gap-1 rounded-large text-on-surface active:opacity-60',
    active && 'text-main',
    className,
  )
  // Shared by both forms below, so a button and a link look the same.
  const content = (
    <>
      <span className="relative">
        <Drawing aria-hidden strokeWidth={1.5} className={cn('size-6', iconClassName)} />
        {badgeCount > 0 && (
          <span
            role="status"
            aria-label={badgeAriaLabel}
            className="absolute -top-1.5 left-3.5 grid h-4 min-w-4 place-items-center rounded-full bg-error px-1 text-small font-semibold text-on-error"
          >
            {badgeCount > MAX_BADGE_COUNT ? `${MAX_BADGE_COUNT}+` : badgeCount}
          </span>
        )}
      </span>
      <span className={cn('text-center text-caption whitespace-nowrap', active && 'font-semibold')}>
        {label}
      </span>
    </>
  )
  // `onClick` decides the form: with it the item is a button that takes the remaining props and
  // ignores `href`.
  if (onClick) {
    return (
      <button type="button" className={look} onClick={onClick} {...rest}>
        {content}
      </button>
    )
  }
  // `aria-current` tells assistive technology what the colour and the bolder label show to the
  // eye; it is left out when the item is not active.
  return (
    <Link to={href} aria-current={active ? 'page' : undefined} className={look}>
      {content}
    </Link>
  )
}
