import {
  useDeleteCollection,
  useSidebarCollections,
  useSidebarItems,
} from '../../shell/library/index.ts'

/** The person's projects and folders, which the sidebar shows as well, and what can be done with them. */
export function useProjectsPageItems(folderId: string | undefined) {
  const { items, hrefOf, folders, isFolderLoading } = useSidebarItems('', true, folderId)
  const list = useSidebarCollections()
  const { data, hasNextPage, isFetchingNextPage, isError, fetchNextPage } = list
  const { deleteCollectionMutation, renameCollectionMutation, handleRenameCollection } =
    useDeleteCollection()
  return {
    items,
    hrefOf,
    folders,
    isLoading: data === undefined || folders.isLoading || isFolderLoading,
    // Each new try clears the error itself; what it means for the page lasts until an answer.
    hasFailed: data === undefined && list.errorUpdateCount > 0,
    retry: () => void list.refetch(),
    // An open folder has been read whole.
    nextPage: {
      hasNextPage: hasNextPage && !folders.folders.some(({ id }) => id === folderId),
      isFetchingNextPage,
      isError,
      fetchNextPage,
    },
    rename: handleRenameCollection,
    /** Rejects when the service refuses, which has been reported by then. */
    remove: (id: string): Promise<void> =>
      deleteCollectionMutation.mutateAsync({ collectionId: id, isDraft: false }),
    isRenaming: renameCollectionMutation.isPending,
    isDeleting: deleteCollectionMutation.isPending,
  }
}

export type ProjectsPageItems = ReturnType<typeof useProjectsPageItems>
