import {
  useDeleteCollection,
  useSidebarCollections,
  useSidebarItems,
} from '../../shell/library/index.ts'

type Shown = {
  /** Null for the top. */
  folderId: string | null
  /** Any project may come first, so none is shown before all are there. */
  isByName: boolean
  /** A search or a filter leaves out so much that page after page would be asked for. */
  isNarrowed: boolean
}

/** The person's projects and folders, which the sidebar shows as well, and what can be done with them. */
export function useProjectsPageItems({ folderId, isByName, isNarrowed }: Shown) {
  const list = useSidebarCollections()
  const { data, hasNextPage, isFetchingNextPage, isError, fetchNextPage } = list
  const all = hasNextPage && folderId === null && (isByName || isNarrowed)
  const { items, hrefOf, folders, rest } = useSidebarItems('', true, { folderId, all })
  const { deleteCollectionMutation, renameCollectionMutation, handleRenameCollection } =
    useDeleteCollection()
  const isRestAwaited = rest.isLoading && (isByName || !all)
  return {
    items,
    hrefOf,
    folders,
    isLoading: data === undefined || folders.isLoading || isRestAwaited,
    // Each new try clears the error itself; what it means for the page lasts until an answer.
    hasFailed: (data === undefined && list.errorUpdateCount > 0) || rest.hasFailed,
    retry: () => {
      void list.refetch()
      rest.retry()
    },
    // An open folder is read whole.
    nextPage: {
      hasNextPage: all
        ? rest.isLoading
        : hasNextPage && !folders.folders.some(({ id }) => id === folderId),
      isFetchingNextPage: all || isFetchingNextPage,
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
