export { isPendingFolder } from './folder-edits.ts'
export { useFolderOpenState } from './folder-open-state.ts'
export * from './query-keys.ts'
export {
  type Collection,
  isGenerating,
  searchMatcher,
  type SidebarItem,
  toSidebarCollection,
} from './sidebar-item.ts'
export { useClipCollectionIds } from './use-clip-collection-ids.ts'
export { type CollectionDialogs, useCollectionActions } from './use-collection-actions.ts'
export { useDeleteCollection } from './use-delete-collection.ts'
export { type FolderView, type LibraryFolders, useLibraryFolders } from './use-library-folders.ts'
export { useSidebarCollections } from './use-sidebar-collections.ts'
export { useSidebarItems } from './use-sidebar-items.ts'
export { folderCountsOf, useWithFolderCollections } from './use-folder-collections.ts'
