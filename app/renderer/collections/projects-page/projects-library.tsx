import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Divider } from '../../design-system/index.ts'
import { LibraryLoadFailure } from '../../shell/library/index.ts'
import { useProjectDragAndDrop } from '../../shell/project-tree/index.ts'
import { FolderChips } from './folder-chips.tsx'
import { ProjectList, WaitingTiles } from './project-list.tsx'
import { filterProjects, type Kind } from './projects-filter.ts'
import { ProjectsHeader } from './projects-header.tsx'
import { ProjectsToolbar } from './projects-toolbar.tsx'
import { SelectionToolbar } from './selection-toolbar.tsx'
import { useProjectSelection } from './use-project-selection.ts'
import { useProjectsDialogs } from './use-projects-dialogs.tsx'
import { useProjectsFilters } from './use-projects-filters.ts'
import { useProjectsPageItems } from './use-projects-page-items.ts'
import { useProjectsQueryState } from './use-projects-query-state.ts'

/** Every project of the person, to find, sort into folders, rename and delete. */
export function ProjectsLibrary() {
  const [folderId, openFolder] = useState<string | null>(null)
  const query = useProjectsQueryState()
  const [kind, setKind] = useState<Kind>('all')
  const isSearching = query.search.trim() !== ''
  const isNarrowed = isSearching || kind !== 'all' || query.date !== 'all'
  const isByName = query.sort !== 'edited_desc'
  const library = useProjectsPageItems({ folderId, isByName, isNarrowed })
  const { items, isLoading, hasFailed } = library
  const { folders, parentOf, moveToFolder } = library.folders
  const { filteredItems, formatEdited } = useProjectsFilters(items, query)
  const folder = folders.find(({ id }) => id === folderId)
  const selection = useProjectSelection({ items, moveToFolder, remove: library.remove })
  const dialogs = useProjectsDialogs(library, selection)

  const dragAndDrop = useProjectDragAndDrop({
    checkedIds: useMemo(() => new Set(selection.checkedIds), [selection.checkedIds]),
    nameOf: (id) => items.find((item) => item.id === id)?.name ?? '',
    folderNameOf: (id) => folders.find((other) => other.id === id)?.name ?? '',
    parentOf,
    moveToFolder,
    onGroupRequested: dialogs.requestFolderFor,
    onDragMoved: selection.clear,
  })

  const shownItems = useMemo(
    () =>
      filterProjects(filteredItems, {
        kind,
        folderId: folder?.id ?? null,
        parentOf,
        isSearching,
      }),
    [filteredItems, kind, folder?.id, parentOf, isSearching],
  )

  return (
    <div className="relative h-full">
      <div className="h-full overflow-y-auto overscroll-contain [scrollbar-gutter:stable]">
        <div className="mx-auto flex min-h-full max-w-6xl flex-col gap-5 p-4 pb-24 sm:p-6 sm:pb-24 lg:px-10">
          <ProjectsHeader
            folderName={folder?.name}
            onLeaveFolder={() => openFolder(null)}
            dropTarget={dragAndDrop.dropTargetOf(null)}
            isDropOver={dragAndDrop.isOver(null)}
            onNewFolder={() => dialogs.requestFolderFor([])}
          />
          <ProjectsToolbar filters={query} kind={kind} onKindChange={setKind} />
          <Divider />
          {!folder && folders.length > 0 && (
            <FolderChips
              folders={folders}
              parentOf={parentOf}
              onOpen={openFolder}
              onRequest={dialogs.requestFolderAction}
              dragAndDrop={dragAndDrop}
            />
          )}
          {hasFailed && <LibraryLoadFailure onRetry={library.retry} />}
          {isLoading && !hasFailed && <WaitingTiles />}
          {!isLoading && shownItems.length === 0 && !library.nextPage.hasNextPage && (
            <EmptyNote hasProjects={items.length > 0} isNarrowed={isNarrowed} />
          )}
          {!isLoading && (
            <ProjectList
              items={shownItems}
              view={query.view}
              formatEdited={formatEdited}
              library={library}
              selection={selection}
              dialogs={dialogs}
              dragAndDrop={dragAndDrop}
            />
          )}
        </div>
      </div>
      {selection.isSelecting && (
        <SelectionToolbar
          count={selection.checkedIds.length}
          onClear={selection.clear}
          onMove={dialogs.requestSelectionMove}
          onDelete={() => selection.setConfirmingDelete(true)}
        />
      )}
      {dialogs.elements}
    </div>
  )
}

function EmptyNote({ hasProjects, isNarrowed }: { hasProjects: boolean; isNarrowed: boolean }) {
  const { t } = useTranslation('workspace')
  return (
    <div className="py-16 text-center text-body-1 text-balance text-on-surface-muted">
      {!hasProjects && (
        <p className="mb-1 text-headline-2 text-on-surface">{t('sidebar.empty.title')}</p>
      )}
      {!hasProjects && <p>{t('sidebar.empty.description')}</p>}
      {hasProjects && <p>{t(isNarrowed ? 'projects.empty' : 'projects.empty_here')}</p>}
    </div>
  )
}
