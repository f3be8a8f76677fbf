/*
 * Turns one TreeRow into a heading, a folder row or a project row, according to its kind. It binds
 * the general actions to the row's own project or folder, so the row components below know nothing
 * of the tree. Being memoised, it keeps its handlers until one of its four props changes, and
 * therefore relies on actions that stay valid between renders.
 */
import { type DragEvent, memo } from 'react'
import { useTranslation } from 'react-i18next'

import { appPath, useAppLocale } from '../../foundation/locale/index.ts'
import { type Collection, type FolderView, isPendingFolder } from '../library/index.ts'
import { FolderRow } from './folder-row.tsx'
import { SidebarProjectRow } from './sidebar-project-row.tsx'
import type { TreeRow } from './tree-rows.ts'
import type { DropTarget } from './use-project-drag-and-drop.ts'

export type TreeRowActions = {
  renameProject: (project: Collection) => void
  /**
   * The second argument is the folder the project lies in now, not where it should go; null means
   * none.
   */
  moveProject: (project: Collection, folderId: string | null) => void
  deleteProject: (project: Collection) => void
  toggleFolder: (folder: FolderView) => void
  renameFolder: (folder: FolderView) => void
  deleteFolder: (folder: FolderView) => void
  startDrag: (project: Collection, event: DragEvent) => void
  endDrag: (event: DragEvent) => void
  dropTargetOf: (row: TreeRow) => DropTarget
}

export type TreeRowViewProps = {
  row: TreeRow
  isActive: boolean
  isDropOver: boolean
  actions: TreeRowActions
}

/**
 * Translation keys for the groups; only lastWeek is spelled differently there. The literal types
 * let the key built from them be checked.
 */
const HEADINGS = {
  today: 'today',
  folders: 'folders',
  lastWeek: 'last_week',
  older: 'older',
} as const

/** Draws itself again only when it looks different, however often the tree around it moves. */
export const TreeRowView = memo(function TreeRowView({
  row,
  isActive,
  isDropOver,
  actions,
}: TreeRowViewProps) {
  const { t } = useTranslation('workspace')
  const locale = useAppLocale()
  // The target is looked up when the event happens and not while drawing. A drag changes the
  // tree's state without redrawing this row, so handlers fetched during drawing could be out of
  // date by the time of the drop.
  const dropTarget: DropTarget = {
    onDragOver: (event) => actions.dropTargetOf(row).onDragOver(event),
    onDragLeave: (event) => actions.dropTargetOf(row).onDragLeave(event),
    onDrop: (event) => actions.dropTargetOf(row).onDrop(event),
  }

  if (row.kind === 'heading') {
    return (
      <h2 className="px-2 pt-4 text-caption font-medium text-on-surface-muted">
        {t(`sidebar.groups.${HEADINGS[row.group]}`)}
      </h2>
    )
  }
  if (row.kind === 'folder') {
    const { folder, count } = row
    // A folder still waiting to be created can be opened and closed, but gets no handlers for
    // renaming or deleting, and FolderRow then leaves out its menu.
    const canChange = !isPendingFolder(folder.id)
    return (
      <FolderRow
        name={folder.name}
        count={count}
        isOpen={folder.isOpen}
        onToggle={() => actions.toggleFolder(folder)}
        isDropOver={isDropOver}
        dropTarget={dropTarget}
        onRename={canChange ? () => actions.renameFolder(folder) : undefined}
        onDelete={canChange ? () => actions.deleteFolder(folder) : undefined}
      />
    )
  }
  // The folder decides the indent and is passed on when a move is requested, so that the dialog
  // knows where the project is now.
  const { project, folderId } = row
  return (
    <SidebarProjectRow
      project={project}
      href={appPath('collection', { collectionId: project.id }, locale)}
      isActive={isActive}
      isInFolder={folderId !== null}
      onRename={() => actions.renameProject(project)}
      onMove={() => actions.moveProject(project, folderId)}
      onDelete={() => actions.deleteProject(project)}
      onDragStart={(event) => actions.startDrag(project, event)}
      onDragEnd={actions.endDrag}
      dropTarget={dropTarget}
      isDropOver={isDropOver}
    />
  )
})
