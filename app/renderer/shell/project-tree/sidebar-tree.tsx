/*
 * Joins the library's data, the drag state and the dialogs into the sidebar's list. Paged
 * collections are completed with those of the open folders, reduced to one for each conversation,
 * and turned into rows. Rows report back through one actions object, which leads to the dialogs,
 * the folder state or the drag and drop. The area around the rows is a drop target itself, for
 * taking a project out of its folder. Until both collections and folders are loaded, skeleton rows
 * stand in for the list.
 */
import { memo, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'

import { cn, Skeleton, Spinner, useInfiniteScrollSentinel } from '../../design-system/index.ts'
import {
  type Collection,
  useLibraryFolders,
  useSidebarCollections,
  useWithFolderCollections,
} from '../library/index.ts'
import { SidebarEmptyState } from './sidebar-empty-state.tsx'
import { buildSidebarSections, oneOfEachConversation } from './sidebar-sections.ts'
import { TreeRowList } from './tree-row-list.tsx'
import type { TreeRowActions } from './tree-row-view.tsx'
import { type TreeRow, treeRowsOf } from './tree-rows.ts'
import { useProjectDragAndDrop } from './use-project-drag-and-drop.ts'
import { useSteadyHandlers } from './use-steady-handlers.ts'
import { useTreeDialogs } from './use-tree-dialogs.tsx'

/**
 * The sidebar has no checkboxes, so the drag gets an empty selection. One shared set keeps the
 * same identity across renders.
 */
const NOTHING_CHECKED: ReadonlySet<string> = new Set()

/** The person's projects and folders. Stands in a scroller marked `data-tree-scroller`. */
export const SidebarTree = memo(function SidebarTree() {
  const { collections: paged, data: loadedPages, ...pages } = useSidebarCollections()
  const library = useLibraryFolders()
  const { folders, parentOf, setFolderOpen, moveToFolder } = library
  const openFolderIds = folders.filter(({ isOpen }) => isOpen).map(({ id }) => id)
  // A folder's projects may lie on pages not loaded yet, so those of the open folders are added to
  // the paged ones.
  const { collections } = useWithFolderCollections(paged, openFolderIds, parentOf)
  // Both are needed: without the folders, filed projects would first appear as loose ones.
  const isReady = loadedPages !== undefined && !library.isLoading
  // Takes the collections before they are reduced to one for each conversation. If the page shows
  // "old" of conversation "talk" and the sidebar lists only "new", "old" must still be found here
  // for the row of "new" to be marked.
  const isActive = useIsActiveCollection(collections)
  const dialogs = useTreeDialogs(library, isActive)

  const projects = useMemo(() => oneOfEachConversation(collections), [collections])
  const rows = useMemo(
    () => treeRowsOf(buildSidebarSections({ projects, folders, folderOf: parentOf })),
    [projects, folders, parentOf],
  )

  const dragAndDrop = useProjectDragAndDrop({
    checkedIds: NOTHING_CHECKED,
    nameOf: (id) => projects.find((project) => project.id === id)?.name ?? '',
    folderNameOf: (id) => folders.find((folder) => folder.id === id)?.name ?? '',
    parentOf,
    moveToFolder,
    onGroupRequested: dialogs.requestFolderFor,
  })
  // Headings are never highlighted, as they are no targets of their own.
  const isDropOver = (row: TreeRow) =>
    row.kind === 'folder'
      ? dragAndDrop.isOver(row.key)
      : row.kind === 'project' && dragAndDrop.isOverProject(row.key)

  // TreeRowView is memoised and compares actions by identity, so a new object at each render would
  // redraw all visible rows.
  const actions = useSteadyHandlers<TreeRowActions>({
    renameProject: dialogs.requestRename,
    moveProject: ({ id }, folderId) => dialogs.requestMove({ projectId: id, folderId }),
    deleteProject: dialogs.requestDelete,
    // Passes the opposite of the state the row was drawn with.
    toggleFolder: ({ id, isOpen }) => setFolderOpen(id, !isOpen),
    renameFolder: (folder) => dialogs.requestFolderAction({ kind: 'rename', folder }),
    deleteFolder: (folder) => dialogs.requestFolderAction({ kind: 'delete', folder }),
    startDrag: ({ id }, event) => dragAndDrop.dragStartOf(id)(event),
    endDrag: dragAndDrop.dragEnd,
    dropTargetOf: (row) =>
      row.kind === 'folder'
        ? dragAndDrop.dropTargetOf(row.key)
        : dragAndDrop.projectDropTargetOf(row.key),
  })

  // The dialogs stand outside the three conditions, so an open question survives the list becoming
  // empty.
  return (
    <>
      {!isReady && <WaitingRows />}
      {isReady && rows.length === 0 && <SidebarEmptyState />}
      {isReady && rows.length > 0 && (
        <div
          className={cn(
            'min-h-full rounded-large',
            dragAndDrop.isOver(null) && 'bg-main/5 inset-ring-1 inset-ring-main',
          )}
          {...dragAndDrop.dropTargetOf(null)}
        >
          <TreeRowList
            rows={rows}
            isActive={(row) => row.kind === 'project' && isActive(row.project)}
            isDropOver={isDropOver}
            actions={actions}
          />
          {pages.hasNextPage && <NextPage {...pages} />}
        </div>
      )}
      {dialogs.elements}
    </>
  )
})

/**
 * Taken from the hook's own parameter, so the two cannot drift apart.
 */
type NextPageProps = Parameters<typeof useInfiniteScrollSentinel>[0]

/** Loads more as the end of the list comes near. */
function NextPage(page: NextPageProps) {
  const { t } = useTranslation('home')
  const sentinel = useInfiniteScrollSentinel(page)
  return (
    <div ref={sentinel} className="grid h-8 place-items-center">
      {page.isFetchingNextPage && <Spinner size="sm" label={t('projects.loading')} />}
    </div>
  )
}

/**
 * The widths also serve as React keys, so they must differ from one another.
 */
const WAITING_ROW_WIDTHS = ['70%', '85%', '55%', '75%']

function WaitingRows() {
  return (
    <div aria-hidden className="flex flex-col gap-4 px-2 pt-5">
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
  // The address may name a conversation directly. Otherwise the conversation of the collection it
  // names is used.
  const shownConversation = conversationId ?? shown?.conversationId
  // The check of own matters: when the shown collection has no conversation, null would equal null
  // and mark all the others without one.
  return ({ id, conversationId: own }: Pick<Collection, 'id' | 'conversationId'>) =>
    id === collectionId || (Boolean(own) && own === shownConversation)
}
