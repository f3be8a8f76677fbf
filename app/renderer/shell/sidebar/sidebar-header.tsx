/*
 * Draws the top of the sidebar: the mark and the toggle button share one corner, and the wordmark
 * stands beside them. The swap in the corner is done by styles alone, driven by hover on an
 * ancestor marked group/sidebar or by keyboard focus on the button. The collapsed flag picks the
 * button's label and fades the wordmark.
 */
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { cn } from '../../design-system/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { useTheme } from '../../foundation/theme/index.ts'
import { SidebarToggleButton } from '../sidebar-state/index.ts'

/**
 * Lays the mark and the toggle over the same square, so one can fade into the other without moving
 * the layout.
 */
const SWAP =
  'absolute inset-0 transition-[opacity,scale,filter] duration-200 ease-out motion-reduce:transition-none'
/**
 * The toggle's resting look. It is transparent but not removed, so the Tab key still reaches it
 * and focus can bring it out.
 */
const AWAY = 'pointer-events-none scale-25 opacity-0 blur-xs'
/**
 * The focus rule looks at the shared corner, because the mark has to react to focus on its
 * sibling, the button.
 */
const MARK_AWAY =
  'group-hover/sidebar:pointer-events-none group-hover/sidebar:scale-25 group-hover/sidebar:opacity-0 group-hover/sidebar:blur-xs group-has-[button:focus-visible]/corner:scale-25 group-has-[button:focus-visible]/corner:opacity-0'
/**
 * Undoes AWAY property by property, so a new effect there needs its opposite here.
 */
const TOGGLE_HERE =
  'group-hover/sidebar:pointer-events-auto group-hover/sidebar:scale-100 group-hover/sidebar:opacity-100 group-hover/sidebar:blur-none focus-visible:scale-100 focus-visible:opacity-100 focus-visible:blur-none'

export type SidebarHeaderProps = { isCollapsed: boolean; onToggle: () => void }

/** The product's mark, which gives its place to the toggle while the pointer is over the sidebar. */
export function SidebarHeader({ isCollapsed, onToggle }: SidebarHeaderProps) {
  const { t } = useTranslation('layout')
  // Becomes part of the wordmark's file name: "dark" loads wordmark-on-dark.svg, so each theme
  // value needs its own image.
  const { resolvedTheme } = useTheme()
  // Both links lead here. The wordmark's is out of the tab order and hidden from assistive
  // technology, so the home link is met there once.
  const { home } = useAppPaths()
  return (
    <div className="relative flex h-7 items-center pl-1.5">
      <div className="group/corner relative z-1 size-7 shrink-0">
        <Link
          to={home}
          aria-label={t('sidebar.home_aria')}
          className={cn(SWAP, MARK_AWAY, 'focus-ring grid place-items-center rounded-medium')}
        >
          <img
            src="/brand/isotype.svg"
            alt=""
            width={28}
            height={28}
            className="h-[21.36px] w-[23.82px]"
          />
        </Link>
        <SidebarToggleButton
          label={t(isCollapsed ? 'sidebar.expand' : 'sidebar.collapse')}
          onToggle={onToggle}
          className={cn(SWAP, AWAY, TOGGLE_HERE)}
        />
      </div>
      <Link
        to={home}
        tabIndex={-1}
        aria-hidden
        className={cn(
          'absolute left-1.5 transition-opacity duration-150',
          isCollapsed && 'pointer-events-none opacity-0',
        )}
      >
        <img
          src={`/brand/wordmark-on-${resolvedTheme}.svg`}
          alt=""
          width={140}
          height={24}
          className="max-w-none [clip-path:inset(0_0_0_30px)]"
        />
      </Link>
    </div>
  )
}
