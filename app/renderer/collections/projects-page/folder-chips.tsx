import { FolderIcon } from 'lucide-react'
import { useMemo } from 'react'

import { Button, cn } from '../../design-system/index.ts'
import type { FolderAction } from '../../shell/library-dialogs/index.ts'
import { folderCountsOf, type FolderView, isPendingFolder } from '../../shell/library/index.ts'
import { FolderMenu, type useProjectDragAndDrop } from '../../shell/project-tree/index.ts'

export type FolderChipsProps = {
  folders: readonly FolderView[]
  parentOf: ReadonlyMap<string, string>
  onOpen: (folderId: string) => void
  onRequest: (action: FolderAction) => void
  dragAndDrop: Pick<ReturnType<typeof useProjectDragAndDrop>, 'dropTargetOf' | 'isOver'>
}

// The menu takes the place of the count while the chip is in use, and for good where nothing hovers.
const COUNT =
  'text-caption text-on-surface-muted tabular-nums group-hover/chip:opacity-0 group-has-focus-visible/chip:opacity-0 [@media(hover:none)]:opacity-0'
const MENU =
  'absolute top-1.5 right-1.5 opacity-0 group-hover/chip:opacity-100 group-has-focus-visible/chip:opacity-100 data-popup-open:opacity-100 [@media(hover:none)]:opacity-100'

export function FolderChips({
  folders,
  parentOf,
  onOpen,
  onRequest,
  dragAndDrop,
}: FolderChipsProps) {
  const counts = useMemo(() => folderCountsOf(parentOf), [parentOf])
  return (
    <ul className="flex flex-wrap gap-2">
      {folders.map((folder) => {
        const { id, name } = folder
        const isPending = isPendingFolder(id)
        return (
          <li key={id} className="group/chip relative max-w-full">
            <Button
              variant="tinted"
              intent="basic"
              size="sm"
              title={name}
              disabled={isPending}
              className={cn(
                'max-w-64 font-medium',
                dragAndDrop.isOver(id) &&
                  'bg-main/10 text-main ring-main dark:bg-main/20 dark:ring-main',
              )}
              onClick={() => onOpen(id)}
              {...dragAndDrop.dropTargetOf(id)}
            >
              <FolderIcon />
              <span className="truncate">{name}</span>
              <span className={cn('min-w-5 text-right', COUNT)}>{counts.get(id) ?? 0}</span>
            </Button>
            {!isPending && (
              <FolderMenu
                onRename={() => onRequest({ kind: 'rename', folder })}
                onDelete={() => onRequest({ kind: 'delete', folder })}
                className={MENU}
              />
            )}
          </li>
        )
      })}
    </ul>
  )
}
