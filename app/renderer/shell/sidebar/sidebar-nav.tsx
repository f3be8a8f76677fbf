/*
 * Lists the fixed destinations of the sidebar and marks the one whose page is shown. Search opens
 * through its handler instead of leading to a path. Collapsed, the projects row sits inside a
 * hover card and the calendar row is left out.
 */
import { CalendarDaysIcon, FoldersIcon, HouseIcon, SearchIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  SHELL_DESTINATIONS,
  useAppPaths,
  useUnlocalizedPathname,
} from '../../foundation/locale/index.ts'
import { useSearchShortcutLabel, useWorkspaceSearch } from '../search/index.ts'
import { RecentProjectsHoverCard } from './recent-projects-hover-card.tsx'
import { SidebarNavItem } from './sidebar-nav-item.tsx'

export function SidebarNav({ isCollapsed }: { isCollapsed: boolean }) {
  const { t } = useTranslation('workspace')
  const paths = useAppPaths()
  // Links use the paths from useAppPaths, but the comparison needs the path without its locale. It
  // is an exact match, so a deeper path under a destination marks no row.
  const current = useUnlocalizedPathname()
  const { open } = useWorkspaceSearch()
  const shortcut = useSearchShortcutLabel()
  // Built once because both layouts use it. Its tooltip is off, as it would open together with the
  // hover card.
  const projects = (
    <SidebarNavItem
      icon={FoldersIcon}
      label={t('sidebar.projects')}
      href={paths.projects}
      active={current === SHELL_DESTINATIONS.projects}
      isCollapsed={isCollapsed}
      hasTooltip={false}
    />
  )

  return (
    <nav className="flex flex-col gap-0.5">
      <SidebarNavItem
        icon={HouseIcon}
        label={t('sidebar.home')}
        href={paths.home}
        active={current === SHELL_DESTINATIONS.home}
        isCollapsed={isCollapsed}
      />
      <SidebarNavItem
        icon={SearchIcon}
        label={t('sidebar.search')}
        onClick={open}
        isCollapsed={isCollapsed}
        trailing={<span className="text-caption text-on-surface-muted">{shortcut}</span>}
      />
      {isCollapsed ? (
        <RecentProjectsHoverCard>{projects}</RecentProjectsHoverCard>
      ) : (
        <>
          {projects}
          <SidebarNavItem
            icon={CalendarDaysIcon}
            label={t('sidebar.calendar')}
            href={paths.calendar}
            active={current === SHELL_DESTINATIONS.calendar}
          />
        </>
      )}
    </nav>
  )
}
