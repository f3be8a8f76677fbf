/*
 * Sends deletions and renamings of collections to the service and brings the cache and the user up
 * to date with the outcome. The cached lists change only after the service has accepted, and are
 * then read again in the background. Each outcome ends in a toast whose id comes from the
 * collection, so outcomes of different collections do not replace each other.
 */
import { type QueryClient, useMutation, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { ApiError, type CollectionSummary, useDomain } from '../../foundation/api/index.ts'
import { collectionsQueryKey } from '../../foundation/live-events/index.ts'
import { collectionQueryKey } from './query-keys.ts'
import { changeListedCollections } from './use-sidebar-collections.ts'

/**
 * `isDraft` is not sent to the service; it only picks the words of the success toast.
 */
export type CollectionDeletion = { collectionId: string; isDraft: boolean }
export type CollectionRenaming = { collectionId: string; name: string }

/** Deletes and renames collections and says how it went. */
export function useDeleteCollection() {
  const deleteCollectionMutation = useCollectionDeletion()
  const renameCollectionMutation = useCollectionRenaming()
  return {
    deleteCollectionMutation,
    renameCollectionMutation,
    /** Completes after a refusal as well: it has been reported by then. */
    handleDeleteCollection: (collectionId: string, isDraft: boolean): Promise<void> =>
      deleteCollectionMutation.mutateAsync({ collectionId, isDraft }).catch(() => {}),
    // Resolves after a failure too, so a caller can close its dialog either way; `onError` has
    // shown the toast by then.
    handleRenameCollection: (collectionId: string, name: string): Promise<void> =>
      renameCollectionMutation.mutateAsync({ collectionId, name }).catch(() => {}),
  }
}

/** A newer outcome takes the place of the one before. */
const toastOf = (collectionId: string) => ({ id: `collection:${collectionId}` })

function useCollectionDeletion() {
  const { t } = useTranslation()
  const { domain } = useDomain()
  const cache = useQueryClient()
  return useMutation({
    mutationFn: ({ collectionId }: CollectionDeletion) =>
      domain.getCollectionContext().deleteCollection(collectionId),
    onSuccess: (_answer, { collectionId, isDraft }) => {
      const kind = isDraft ? 'draft' : 'collection'
      // Takes the collection out of the cached lists first, so that it disappears without waiting
      // for the read that follows.
      changeListedCollections(cache, (listed) => listed.filter(({ id }) => id !== collectionId))
      // Not awaited: the mutation would otherwise stay pending until the lists had been read
      // again.
      void cache.invalidateQueries({ queryKey: collectionsQueryKey })
      const title = t(`home:projects.${kind}_deleted`)
      const description = t(`home:projects.${kind}_deleted_description`)
      showToast({ status: 'success', title, description }, toastOf(collectionId))
    },
    onError: (error, { collectionId }) => {
      const toast = toastOf(collectionId)
      // With a 409 the service has refused and the collection still exists, so the lists are left
      // as they are and the toast names the reason.
      if (error instanceof ApiError && error.status === 409) {
        showToast({ status: 'error', title: t('shared:delete_while_running') }, toast)
        return
      }
      console.error('Failed to delete collection:', error)
      // Only the answer may have been lost.
      void cache.invalidateQueries({ queryKey: collectionsQueryKey })
      const title = t('common:error.delete_error_title')
      const description = t('common:error.delete_error_description')
      showToast({ status: 'error', title, description }, toast)
    },
  })
}

function useCollectionRenaming() {
  const { t } = useTranslation()
  const { domain } = useDomain()
  const cache = useQueryClient()
  return useMutation({
    mutationFn: ({ collectionId, name }: CollectionRenaming) =>
      domain.getCollectionContext().renameCollection(collectionId, name),
    onSuccess: (_answer, renaming) => {
      showNewName(cache, renaming)
      const title = t('home:projects.collection_renamed')
      const description = t('home:projects.collection_renamed_description')
      showToast({ status: 'success', title, description }, toastOf(renaming.collectionId))
    },
    // The cache was not touched before the answer, so a failed renaming has nothing to take back.
    onError: (error, { collectionId }) => {
      console.error('Failed to rename collection:', error)
      const title = t('common:error.update_error_title')
      const description = t('common:error.update_error_description')
      showToast({ status: 'error', title, description }, toastOf(collectionId))
    },
  })
}

/**
 * Writes the new name into the cached lists and into the collection's own entry, then has both
 * read again. The two are cached under separate keys, and changing just one would leave the old
 * name showing elsewhere until its next read.
 */
function showNewName(cache: QueryClient, { collectionId, name }: CollectionRenaming): void {
  const renamed = (collection: CollectionSummary) =>
    collection.id === collectionId ? { ...collection, name } : collection
  changeListedCollections(cache, (listed) => listed.map(renamed))
  // If the collection has no entry of its own, the updater returns undefined and React Query
  // creates none.
  cache.setQueryData<CollectionSummary>(
    collectionQueryKey(collectionId),
    (collection) => collection && renamed(collection),
  )
  void cache.invalidateQueries({ queryKey: collectionsQueryKey })
  void cache.invalidateQueries({ queryKey: collectionQueryKey(collectionId) })
}
