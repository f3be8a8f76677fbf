import { EllipsisIcon } from 'lucide-react'
import type { DragEventHandler } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
  ShimmerText,
  Spinner,
} from '../../design-system/index.ts'
import { type Collection, isGenerating } from '../library/index.ts'
import { DeleteCollectionMenuItem } from './delete-collection-menu-item.tsx'
import { treeRowVariants } from './tree-row-look.ts'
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
        aria-current={isActive ? 'page' : undefined}
        className={treeRowVariants({
          isActive,
          isInFolder,
          isDropOver,
          className:
            'group-focus-within/row:pr-8 group-hover/row:pr-8 group-has-data-popup-open/row:pr-8',
        })}
      >
        {project.name ? (
          <span className="min-w-0 flex-1 truncate">{project.name}</span>
        ) : (
          <ShimmerText className="mx-0 min-w-0 flex-1 truncate">{t('project.naming')}</ShimmerText>
        )}
        <ProjectMark project={project} />
      </Link>
      <DropdownMenu modal={false}>
        <DropdownMenuTrigger
          aria-label={t('sidebar.options')}
          className={cn(
            OPTIONS_BUTTON,
            'top-[5px] right-1.5 size-5.5',
            'opacity-0 group-focus-within/row:opacity-100 group-hover/row:opacity-100',
          )}
        >
          <EllipsisIcon className="size-3.5" />
        </DropdownMenuTrigger>
        <DropdownMenuContent side="right" align="start" className="min-w-50">
          {onRename && (
            <DropdownMenuItem onSelect={onRename}>{t('sidebar.rename')}</DropdownMenuItem>
          )}
          {onMove && <DropdownMenuItem onSelect={onMove}>{t('sidebar.move')}</DropdownMenuItem>}
          <DeleteCollectionMenuItem isGenerating={isGenerating(project)} onDelete={onDelete} />
        </DropdownMenuContent>
      </DropdownMenu>
    </div>
  )
}

export const OPTIONS_BUTTON =
  'focus-ring absolute grid place-items-center rounded-medium text-on-surface-muted transition-opacity duration-100 hover:bg-on-surface/8 hover:text-on-surface data-popup-open:bg-on-surface/8 data-popup-open:text-on-surface data-popup-open:opacity-100'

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
