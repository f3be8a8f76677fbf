import { ChevronRightIcon, EllipsisIcon, FolderIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '../../design-system/index.ts'
import { OPTIONS_BUTTON, treeRowVariants } from './tree-row-look.ts'
import type { DropTarget } from './use-project-drag-and-drop.ts'

export type FolderRowProps = {
  name: string
  count: number
  isOpen: boolean
  onToggle: () => void
  isDropOver: boolean
  dropTarget: DropTarget
  /** Without them the folder has no menu. */
  onRename?: () => void
  onDelete?: () => void
}

export function FolderRow({
  name,
  count,
  isOpen,
  onToggle,
  isDropOver,
  dropTarget,
  onRename,
  onDelete,
}: FolderRowProps) {
  const hasMenu = onRename !== undefined && onDelete !== undefined
  return (
    <div className="group/row relative">
      <Button
        variant="ghost"
        intent="neutral"
        size="sm"
        title={name}
        aria-expanded={isOpen}
        className={treeRowVariants({ isDropOver, className: 'justify-start tracking-normal' })}
        onClick={onToggle}
        {...dropTarget}
      >
        <ChevronRightIcon
          className={cn(
            'size-3.5 text-on-surface-muted transition-transform duration-150 ease-standard',
            isOpen && 'rotate-90',
          )}
        />
        <FolderIcon className="size-4" />
        <span className="min-w-0 flex-1 truncate">{name}</span>
        <span
          className={cn(
            'text-caption text-on-surface-muted tabular-nums',
            hasMenu && 'group-has-focus-visible/row:opacity-0 group-hover/row:opacity-0',
          )}
        >
          {count}
        </span>
      </Button>
      {hasMenu && (
        <FolderMenu
          onRename={onRename}
          onDelete={onDelete}
          className="absolute top-1 right-1 opacity-0 group-has-focus-visible/row:opacity-100 group-hover/row:opacity-100 has-data-popup-open:opacity-100 [@media(hover:none)]:opacity-100"
        />
      )}
    </div>
  )
}

export type FolderMenuProps = { onRename: () => void; onDelete: () => void; className?: string }

export function FolderMenu({ onRename, onDelete, className }: FolderMenuProps) {
  const { t } = useTranslation('workspace')
  return (
    <span className={className}>
      <DropdownMenu modal={false}>
        <DropdownMenuTrigger
          aria-label={t('sidebar.folder_options')}
          className={cn(OPTIONS_BUTTON, 'relative size-6')}
        >
          <EllipsisIcon className="size-3.5" />
        </DropdownMenuTrigger>
        <DropdownMenuContent align="start" className="min-w-44">
          <DropdownMenuItem onSelect={onRename}>{t('sidebar.rename')}</DropdownMenuItem>
          <DropdownMenuItem className="text-error" onSelect={onDelete}>
            {t('sidebar.delete')}
          </DropdownMenuItem>
        </DropdownMenuContent>
      </DropdownMenu>
    </span>
  )
}
