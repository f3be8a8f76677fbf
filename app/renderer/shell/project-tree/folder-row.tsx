/*
 * Draws a folder as one wide toggle button holding the chevron, name and count, and lays its
 * options menu over the end of the row. The menu stands beside the button rather than inside it,
 * since one button may not contain another. The drop handlers are spread onto the toggle button,
 * so it is the button that takes dragged projects. Where a menu exists, the count fades out on
 * hover or focus to make room for the menu's own button.
 */
import { ChevronRightIcon, FolderIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '../../design-system/index.ts'
import { OptionsIcon } from './options-icon.tsx'
import { AT_ROW_END, OPTIONS_BUTTON, treeRowVariants } from './tree-row-look.ts'
import type { DropTarget } from './use-project-drag-and-drop.ts'

export type FolderRowProps = {
  name: string
  /**
   * Given separately from the projects, so the number does not depend on how many of them are at
   * hand.
   */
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
  // FolderMenu needs both handlers, so a folder given only one of them gets no menu at all. The
  // check also narrows the two from optional to present for the JSX below.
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
            hasMenu &&
              'group-hover/row:opacity-0 in-focus-visible:opacity-0 [@media(hover:none)]:opacity-0',
          )}
        >
          {count}
        </span>
      </Button>
      {hasMenu && (
        <FolderMenu
          onRename={onRename}
          onDelete={onDelete}
          className={cn(AT_ROW_END, 'top-1 right-1 [@media(hover:none)]:opacity-100')}
        />
      )}
    </div>
  )
}

export type FolderMenuProps = { onRename: () => void; onDelete: () => void; className?: string }

export function FolderMenu({ onRename, onDelete, className }: FolderMenuProps) {
  const { t } = useTranslation('workspace')
  // Not being modal, the open menu leaves the rest of the page usable.
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger
        aria-label={t('sidebar.folder_options')}
        className={cn(OPTIONS_BUTTON, 'size-6', className)}
      >
        <OptionsIcon />
      </DropdownMenuTrigger>
      <DropdownMenuContent align="start" className="min-w-44">
        <DropdownMenuItem onSelect={onRename}>{t('sidebar.rename')}</DropdownMenuItem>
        <DropdownMenuItem className="text-error" onSelect={onDelete}>
          {t('sidebar.delete')}
        </DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
