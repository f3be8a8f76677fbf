import { useMutation, useMutationState, useQuery, useQueryClient } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { type Domain, type LibraryFolder, useDomain } from '../../foundation/api/index.ts'
import { collectionsQueryKey } from '../../foundation/live-events/index.ts'
import {
  applyFolderEdit,
  type FolderEdit,
  isPendingFolder,
  pendingFolderOf,
} from './folder-edits.ts'
import { useFolderOpenState } from './folder-open-state.ts'
import { libraryFoldersQueryKey } from './query-keys.ts'
import { LIST_POLL_MS } from './use-sidebar-collections.ts'

export type FolderView = { id: string; name: string; isOpen: boolean }

export type LibraryFolders = ReturnType<typeof useLibraryFolders>

const EDITS_KEY = ['library-folder-edits']
const NO_FOLDERS: readonly LibraryFolder[] = []

/**
 * The cache holds only what the service has confirmed; edits under way are laid over it. So a
 * refused edit takes back itself alone, whatever else has changed meanwhile.
 */
export function useLibraryFolders(isEnabled = true) {
  const { domain } = useDomain()
  const { data: confirmed = NO_FOLDERS, isLoading } = useQuery<readonly LibraryFolder[]>({
    queryKey: libraryFoldersQueryKey,
    queryFn: () => domain.getCollectionContext().getLibraryFolders(),
    enabled: isEnabled,
    refetchInterval: ({ state }) => (state.status === 'error' ? LIST_POLL_MS : false),
  })
  const edits = useMutationState({
    filters: { mutationKey: EDITS_KEY, status: 'pending' },
    select: ({ state }) => state.variables as FolderEdit,
  })
  const shown = useMemo(() => edits.reduce(applyFolderEdit, confirmed), [edits, confirmed])
  const { openFolders, setFolderOpen, forgetFolder } = useFolderOpenState()

  const folders = useMemo<FolderView[]>(
    () =>
      shown.map(({ id, name }) => ({
        id,
        name,
        isOpen: isPendingFolder(id) || openFolders[id] === true,
      })),
    [shown, openFolders],
  )
  const parentOf = useMemo<ReadonlyMap<string, string>>(
    () => new Map(shown.flatMap(({ id, collectionIds }) => collectionIds.map((own) => [own, id]))),
    [shown],
  )
  const edit = useFolderEdit()

  return {
    folders,
    parentOf,
    /** Until the folders are known, or could not be read, no project has its place. */
    isLoading,
    setFolderOpen,
    /** Answers the id that the service gives the folder. */
    async createFolder(name: string): Promise<string> {
      const created = await edit({ kind: 'create', folder: pendingFolderOf(name) })
      setFolderOpen(created!.id, true)
      return created!.id
    },
    async renameFolder(folderId: string, name: string): Promise<void> {
      await edit({ kind: 'rename', folderId, name })
    },
    /** Answers whether the service has accepted it; a refusal has been reported by then. */
    async deleteFolder(folderId: string): Promise<boolean> {
      const isDeleted = await isAccepted(edit({ kind: 'delete', folderId }))
      if (isDeleted) forgetFolder(folderId)
      return isDeleted
    },
    /** Null takes the collection out of its folder. Answers as `deleteFolder` does. */
    async moveToFolder(collectionId: string, folderId: string | null): Promise<boolean> {
      if (folderId !== null) {
        if (isPendingFolder(folderId)) return false
        setFolderOpen(folderId, true)
      }
      return isAccepted(edit({ kind: 'move', collectionId, folderId }))
    },
  }
}

function useFolderEdit(): (edit: FolderEdit) => Promise<LibraryFolder | undefined> {
  const { t } = useTranslation('common')
  const { domain } = useDomain()
  const cache = useQueryClient()

  const { mutateAsync } = useMutation({
    mutationKey: EDITS_KEY,
    // One after another: two moves of one collection must not overtake each other.
    scope: { id: 'library-folders' },
    mutationFn: (edit: FolderEdit) => sendFolderEdit(domain, edit),
    onSuccess: async (created, edit) => {
      // An answer that is still on its way may tell of the time before this edit.
      await cache.cancelQueries({ queryKey: libraryFoldersQueryKey })
      const accepted: FolderEdit = created ? { kind: 'create', folder: created } : edit
      cache.setQueryData<readonly LibraryFolder[]>(
        libraryFoldersQueryKey,
        (folders) => folders && applyFolderEdit(folders, accepted),
      )
    },
    onError: (error) => {
      console.error('Failed to update the sidebar folders:', error)
      showToast({
        status: 'error',
        title: t('error.update_error_title'),
        description: t('error.update_error_description'),
      })
    },
    onSettled: () => {
      const isLast = cache.isMutating({ mutationKey: EDITS_KEY }) === 1
      if (!isLast) return
      void cache.invalidateQueries({ queryKey: libraryFoldersQueryKey })
      void cache.invalidateQueries({ queryKey: collectionsQueryKey })
    },
  })
  return mutateAsync
}

/** Answers the new folder when the edit has made one. */
async function sendFolderEdit(
  domain: Domain,
  edit: FolderEdit,
): Promise<LibraryFolder | undefined> {
  const collections = domain.getCollectionContext()
  switch (edit.kind) {
    case 'create':
      return collections.createLibraryFolder(edit.folder.name)
    case 'rename':
      await collections.renameLibraryFolder(edit.folderId, edit.name)
      break
    case 'delete':
      await collections.deleteLibraryFolder(edit.folderId)
      break
    case 'move':
      await collections.setCollectionLibraryFolder(edit.collectionId, edit.folderId)
  }
  return undefined
}

function isAccepted(edit: Promise<unknown>): Promise<boolean> {
  return edit.then(
    () => true,
    () => false,
  )
}
