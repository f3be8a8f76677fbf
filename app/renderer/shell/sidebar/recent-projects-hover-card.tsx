/*
 * Wraps an element in a hover card that lists a few projects and ends with a link to all of them.
 * The outer component sets up the trigger and the card; RecentProjects inside reads the library
 * and the paths.
 */
import { ChevronRightIcon } from 'lucide-react'
import type { ReactElement } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { cn, HoverCard, HoverCardContent, HoverCardTrigger } from '../../design-system/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { useSidebarItems } from '../library/index.ts'

/**
 * Counts from the front of the list in the order the library hook gives it: eight projects show
 * five rows. With none the heading goes too, and the link to all projects remains.
 */
const SHOWN_PROJECTS = 5
const ROW = 'focus-ring flex h-8 items-center rounded-large px-2.5 text-body-2 hover:bg-wash/5'

/** Shows the newest projects beside the element it stands around. */
export function RecentProjectsHoverCard({ children }: { children: ReactElement }) {
  // The wrapper around the trigger is only as wide as its child, so empty space beside the child
  // does not open the card.
  return (
    <HoverCard openDelay={80} closeDelay={120}>
      <HoverCardTrigger>
        <div className="w-fit">{children}</div>
      </HoverCardTrigger>
      <HoverCardContent side="right" align="start" sideOffset={10} className="w-60 p-1.5">
        <RecentProjects />
      </HoverCardContent>
    </HoverCard>
  )
}

function RecentProjects() {
  const { t } = useTranslation('workspace')
  // Called without a query, so the list does not depend on a search. An item whose name is still
  // empty shows the naming text instead of a blank row.
  const { items, hrefOf } = useSidebarItems()
  const { projects } = useAppPaths()
  return (
    <>
      {items.length > 0 && (
        <p className="px-2.5 py-1.5 text-caption font-medium text-on-surface-muted">
          {t('search.groups.recent_projects')}
        </p>
      )}
      {items.slice(0, SHOWN_PROJECTS).map((item) => (
        <Link key={item.id} to={hrefOf(item)} className={ROW}>
          <span className="truncate">{item.name || t('project.naming')}</span>
        </Link>
      ))}
      <Link to={projects} className={cn(ROW, 'justify-between text-on-surface-muted')}>
        {t('sidebar.all_projects')}
        <ChevronRightIcon aria-hidden className="size-3.5" />
      </Link>
    </>
  )
}
