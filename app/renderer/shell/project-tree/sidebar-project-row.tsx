/*
 * Draws a project as a link inside a draggable wrapper, with its options button laid over the
 * link's end. The wrapper carries the drag and drop handlers, so the options button belongs to the
 * drop area too. A project without a name shows a shimmering placeholder instead. The mark at the
 * end of the link tells whether the project is generating or still has the status NEW.
 */
import { type DragEventHandler, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { cn, ShimmerText, Spinner } from '../../design-system/index.ts'
import { type Collection, isGenerating } from '../library/index.ts'
import { ProjectOptions } from './project-options.tsx'
import { AT_ROW_END, treeRowVariants } from './tree-row-look.ts'
import type { DropTarget } from './use-project-drag-and-drop.ts'

export type SidebarProjectRowProps = {
  project: Collection
  href: string
  isActive: boolean
  isInFolder: boolean
  onRename?: () => void
  onMove?: () => void
  onDelete: () => void
  /** Without it the row cannot be dragged. */
  onDragStart?: DragEventHandler
  onDragEnd?: DragEventHandler
  dropTarget?: DropTarget
  isDropOver?: boolean
}

export function SidebarProjectRow({
  project,
  href,
  isActive,
  isInFolder,
  onRename,
  onMove,
  onDelete,
  onDragStart,
  onDragEnd,
  dropTarget,
  isDropOver = false,
}: SidebarProjectRowProps) {
  const { t } = useTranslation('workspace')
  // Held here rather than in the menu because the link needs it too: its right padding must stay
  // while the menu is open, even after the pointer has left the row.
  const [isMenuOpen, setMenuOpen] = useState(false)
  return (
    <div
      className="group/row relative"
      draggable={onDragStart !== undefined}
      onDragStart={onDragStart}
      onDragEnd={onDragEnd}
      {...dropTarget}
    >
      <Link
        to={href}
        // The row is dragged, not the link's address.
        draggable={false}
        title={project.name}
        aria-current={isActive ? 'page' : undefined}
        className={treeRowVariants({
          isActive,
          isInFolder,
          isDropOver,
          className: cn('focus-visible:pr-8 group-hover/row:pr-8', isMenuOpen && 'pr-8'),
        })}
      >
        {project.name ? (
          <span className="min-w-0 flex-1 truncate">{project.name}</span>
        ) : (
          <ShimmerText className="mx-0 min-w-0 flex-1 truncate">{t('project.naming')}</ShimmerText>
        )}
        <ProjectMark project={project} />
      </Link>
      <ProjectOptions
        isGenerating={isGenerating(project)}
        onRename={onRename}
        onMove={onMove}
        onDelete={onDelete}
        isOpen={isMenuOpen}
        onOpenChange={setMenuOpen}
        className={cn(AT_ROW_END, 'top-[5px] right-1.5 size-5.5')}
      />
    </div>
  )
}

/**
 * Generating is tested before the status, so a NEW project that is still generating shows the
 * spinner and not the dot. Any other status shows nothing.
 */
function ProjectMark({ project }: { project: Collection }) {
  const { t } = useTranslation('workspace')
  if (isGenerating(project)) return <Spinner size="xs" label={t('sidebar.generating')} />
  if (project.status !== 'NEW') return null
  return (
    <span
      role="img"
      aria-label={t('sidebar.unseen')}
      className="size-2 shrink-0 rounded-full bg-success"
    />
  )
}
