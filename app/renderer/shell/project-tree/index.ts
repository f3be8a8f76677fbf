export {
  DeleteCollectionMenuItem,
  type DeleteCollectionMenuItemProps,
} from './delete-collection-menu-item.tsx'
export { FolderMenu, type FolderMenuProps } from './folder-row.tsx'
export {
  type InfiniteScrollOptions,
  useInfiniteScrollSentinel,
} from '../../design-system/use-infinite-scroll-sentinel.ts'
export { ProjectOptions, type ProjectOptionsProps } from './project-options.tsx'
export { SidebarEmptyState } from './sidebar-empty-state.tsx'
export { SidebarTree } from './sidebar-tree.tsx'
export {
  type DropTarget,
  type ProjectDragOptions,
  useProjectDragAndDrop,
} from './use-project-drag-and-drop.ts'
export { useSteadyHandlers } from './use-steady-handlers.ts'
