import { memo, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'

import { cn, Skeleton, Spinner } from '../../design-system/index.ts'
import { appPath, useAppLocale } from '../../foundation/locale/index.ts'
import {
  type Collection,
  isPendingFolder,
  useCollectionActions,
  useLibraryFolders,
  useSidebarCollections,
} from '../library/index.ts'
import {
  type FolderAction,
  FolderActionDialogs,
  FolderNameDialog,
  type FolderNameTarget,
  MoveToFolderPicker,
  type MoveTarget,
  RenameDeleteDialogs,
} from '../library-dialogs/index.ts'
import { FolderRow } from './folder-row.tsx'
import { useInfiniteScrollSentinel } from './infinite-scroll-sentinel.ts'
import { SidebarEmptyState } from './sidebar-empty-state.tsx'
import { SidebarProjectRow } from './sidebar-project-row.tsx'
import { buildSidebarSections, oneOfEachConversation } from './sidebar-sections.ts'
import { type TreeRow, treeRowsOf } from './tree-rows.ts'
import { useProjectDragAndDrop } from './use-project-drag-and-drop.ts'
import { useVisibleRows } from './use-visible-rows.ts'

const CREATE_FOLDER: FolderNameTarget = { kind: 'create' }
const NOTHING_CHECKED: ReadonlySet<string> = new Set()

/** The person's projects and folders. Stands in a scroller marked `data-tree-scroller`. */
export const SidebarTree = memo(function SidebarTree() {
  const { t } = useTranslation()
  const locale = useAppLocale()
  const { collections, isSuccess, hasNextPage, isFetchingNextPage, fetchNextPage } =
    useSidebarCollections()
  const library = useLibraryFolders()
  const { folders, parentOf, setFolderOpen, moveToFolder } = library
  const isActive = useIsActiveCollection(collections)
  const { dialogs, requestDelete, requestRename } = useCollectionActions(isActive)

  const [folderAction, setFolderAction] = useState<FolderAction | null>(null)
  const [moveTarget, setMoveTarget] = useState<MoveTarget | null>(null)
  // What the folder that is being named will hold; null while none is.
  const [newFolderIds, setNewFolderIds] = useState<readonly string[] | null>(null)

  const projects = useMemo(() => oneOfEachConversation(collections), [collections])
  const rows = useMemo(
    () => treeRowsOf(buildSidebarSections({ projects, folders, folderOf: parentOf })),
    [projects, folders, parentOf],
  )
  const { list, height, visible, keepMounted } = useVisibleRows(rows)
  const sentinel = useInfiniteScrollSentinel({ hasNextPage, isFetchingNextPage, fetchNextPage })

  const dragAndDrop = useProjectDragAndDrop({
    checkedIds: NOTHING_CHECKED,
    nameOf: (id) => projects.find((project) => project.id === id)?.name ?? '',
    folderNameOf: (id) => folders.find((folder) => folder.id === id)?.name ?? '',
    parentOf,
    moveToFolder,
    onGroupRequested: setNewFolderIds,
  })

  const fillNewFolder = (folderId: string) => {
    for (const id of newFolderIds ?? []) void moveToFolder(id, folderId)
    setMoveTarget((target) => target && { ...target, folderId })
  }

  const rowOf = (row: TreeRow) => {
    if (row.kind === 'heading') {
      return (
        <h2 className="px-2.5 pt-4 text-caption font-medium text-on-surface-muted">
          {t(`workspace:sidebar.groups.${HEADINGS[row.group]}`)}
        </h2>
      )
    }
    if (row.kind === 'folder') {
      const { folder, count } = row
      const canChange = !isPendingFolder(folder.id)
      return (
        <FolderRow
          name={folder.name}
          count={count}
          isOpen={folder.isOpen}
          onToggle={() => setFolderOpen(folder.id, !folder.isOpen)}
          isDropOver={dragAndDrop.isOver(folder.id)}
          dropTarget={dragAndDrop.dropTargetOf(folder.id)}
          onRename={canChange ? () => setFolderAction({ kind: 'rename', folder }) : undefined}
          onDelete={canChange ? () => setFolderAction({ kind: 'delete', folder }) : undefined}
        />
      )
    }
    const { project, folderId } = row
    const startDrag = dragAndDrop.dragStartOf(project.id)
    return (
      <SidebarProjectRow
        project={project}
        href={appPath('collection', { collectionId: project.id }, locale)}
        isActive={isActive(project)}
        isInFolder={folderId !== null}
        onRename={() => requestRename(project)}
        onMove={() => setMoveTarget({ projectId: project.id, folderId })}
        onDelete={() => requestDelete(project)}
        onDragStart={(event) => {
          keepMounted(row.key)
          startDrag(event)
        }}
        onDragEnd={dragAndDrop.dragEnd}
        dropTarget={dragAndDrop.projectDropTargetOf(project.id)}
        isDropOver={dragAndDrop.isOverProject(project.id)}
      />
    )
  }

  return (
    <>
      {rows.length === 0 && (isSuccess ? <SidebarEmptyState /> : <WaitingRows />)}
      {rows.length > 0 && (
        <div
          className={cn(
            'min-h-full rounded-large',
            dragAndDrop.isOver(null) && 'bg-main/5 inset-ring-1 inset-ring-main',
          )}
          {...dragAndDrop.dropTargetOf(null)}
        >
          <div ref={list} className="relative" style={{ height }}>
            {visible.map(({ row, top }) => (
              <div
                key={row.key}
                className="absolute inset-x-0"
                style={{ top }}
                onFocus={() => keepMounted(row.key)}
              >
                {rowOf(row)}
              </div>
            ))}
          </div>
          {hasNextPage && (
            <div ref={sentinel} className="grid h-8 place-items-center">
              {isFetchingNextPage && <Spinner size="sm" label={t('home:projects.loading')} />}
            </div>
          )}
        </div>
      )}
      <RenameDeleteDialogs {...dialogs} />
      <MoveToFolderPicker
        target={moveTarget}
        folders={folders}
        onMove={moveToFolder}
        onCreateFolder={() => setNewFolderIds([])}
        onClose={() => setMoveTarget(null)}
      />
      <FolderActionDialogs
        action={folderAction}
        folders={library}
        onClose={() => setFolderAction(null)}
      />
      <FolderNameDialog
        dialog={newFolderIds && CREATE_FOLDER}
        folders={library}
        onCreated={fillNewFolder}
        onClose={() => setNewFolderIds(null)}
      />
    </>
  )
})

const HEADINGS = { today: 'today', folders: 'folders', lastWeek: 'last_week', older: 'older' }

const WAITING_ROW_WIDTHS = ['70%', '85%', '55%', '75%']

function WaitingRows() {
  return (
    <div aria-hidden className="flex flex-col gap-4 px-2.5 pt-5">
      {WAITING_ROW_WIDTHS.map((width) => (
        <Skeleton key={width} className="h-4" style={{ width }} />
      ))}
    </div>
  )
}

/** Whether the page shows a collection, itself or through its conversation. */
function useIsActiveCollection(collections: readonly Collection[]) {
  const { collectionId, conversationId } = useParams()
  const shown = collections.find(({ id }) => id === collectionId)
  const shownConversation = conversationId ?? shown?.conversationId
  return ({ id, conversationId: own }: Pick<Collection, 'id' | 'conversationId'>) =>
    id === collectionId || (Boolean(own) && own === shownConversation)
}
