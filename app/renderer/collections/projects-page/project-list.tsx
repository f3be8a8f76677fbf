import { useTranslation } from 'react-i18next'

import { cn, Skeleton, Spinner } from '../../design-system/index.ts'
import type { SidebarItem } from '../../shell/library/index.ts'
import {
  useInfiniteScrollSentinel,
  type useProjectDragAndDrop,
  useSteadyHandlers,
} from '../../shell/project-tree/index.ts'
import type { ProjectEntryActions } from './project-entry.ts'
import { ProjectRow } from './project-row.tsx'
import { ProjectTile } from './project-tile.tsx'
import type { ProjectSelection } from './use-project-selection.ts'
import type { useProjectsDialogs } from './use-projects-dialogs.tsx'
import type { ProjectsPageItems } from './use-projects-page-items.ts'
import type { ViewMode } from './use-projects-query-state.ts'

// The pictures, not the room around them, line up with the rest of the page.
const GRID = '-mx-2 grid grid-cols-2 gap-y-2 sm:gap-x-2 sm:gap-y-4 xl:grid-cols-3'

export type ProjectListProps = {
  items: readonly SidebarItem[]
  view: ViewMode
  formatEdited: (modifiedAt: string) => string
  library: ProjectsPageItems
  selection: ProjectSelection
  dialogs: ReturnType<typeof useProjectsDialogs>
  dragAndDrop: ReturnType<typeof useProjectDragAndDrop>
}

export function ProjectList({
  items,
  view,
  formatEdited,
  library,
  selection,
  dialogs,
  dragAndDrop,
}: ProjectListProps) {
  const actions = useSteadyHandlers<ProjectEntryActions>({
    toggle: selection.toggle,
    isSelecting: () => selection.isSelecting,
    rename: dialogs.requestRename,
    move: ({ id }) => dialogs.requestMove(id),
    remove: dialogs.requestDelete,
    startDrag: ({ id }, event) => dragAndDrop.dragStartOf(id)(event),
    endDrag: dragAndDrop.dragEnd,
    dropTargetOf: dragAndDrop.projectDropTargetOf,
  })
  const Entry = view === 'grid' ? ProjectTile : ProjectRow
  return (
    <>
      <ul
        // Told once, here, so that the first check does not draw every project again.
        data-selecting={selection.isSelecting || undefined}
        className={cn('group/list', view === 'grid' ? GRID : '-mx-2 flex flex-col gap-1')}
      >
        {items.map((item) => (
          <Entry
            key={item.id}
            item={item}
            href={library.hrefOf(item)}
            edited={formatEdited(item.modifiedAt)}
            isChecked={selection.checkedIds.includes(item.id)}
            isDropOver={dragAndDrop.isOverProject(item.id)}
            actions={actions}
          />
        ))}
      </ul>
      {library.nextPage.hasNextPage && <NextPage {...library.nextPage} />}
    </>
  )
}

/** As much as one page of tiles is high: the next one is there before the last tile comes into view. */
const AHEAD = '1200px'

/** Narrow windows have no sidebar whose scrolling would load the rest. */
function NextPage(page: ProjectsPageItems['nextPage']) {
  const { t } = useTranslation('home')
  const sentinel = useInfiniteScrollSentinel({ ...page, rootMargin: AHEAD })
  return (
    <div ref={sentinel} className="grid h-12 place-items-center">
      {page.isFetchingNextPage && <Spinner size="md" label={t('projects.loading')} />}
    </div>
  )
}

const WAITING_TILES = ['a', 'b', 'c', 'd', 'e', 'f']

export function WaitingTiles() {
  return (
    <div aria-hidden className={GRID}>
      {WAITING_TILES.map((key) => (
        <div key={key} className="flex flex-col gap-2.5 p-2">
          <Skeleton className="aspect-16/10 rounded-large" />
          <Skeleton className="h-4 w-3/5" />
          <Skeleton className="h-3 w-2/5" />
        </div>
      ))}
    </div>
  )
}
