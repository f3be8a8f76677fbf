import { useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useNavigate } from 'react-router'

import { useAppPaths } from '../../foundation/locale/index.ts'
import { useOnPageChange } from '../use-on-page-change.ts'
import type { Collection } from './sidebar-item.ts'
import { useDeleteCollection } from './use-delete-collection.ts'

/** What the rename and delete dialogs of a collection show and do. */
export type CollectionDialogs = {
  /** Null while the dialog is closed. */
  deleteName: string | null
  renameName: string | null
  isDeleting: boolean
  isRenaming: boolean
  onCancelDelete: () => void
  onCancelRename: () => void
  onConfirmDelete: () => Promise<void>
  onSubmitRename: (name: string) => Promise<void>
}

type RequestedCollection = Pick<Collection, 'id' | 'name' | 'status' | 'conversationId'>

/** `isOpen` tells whether the page shows a collection. */
export function useCollectionActions(isOpen: (collection: RequestedCollection) => boolean) {
  const navigate = useNavigate()
  const { home } = useAppPaths()
  const { deleteCollectionMutation, renameCollectionMutation, handleRenameCollection } =
    useDeleteCollection()
  const [deleteTarget, setDeleteTarget] = useState<RequestedCollection | null>(null)
  const [renameTarget, setRenameTarget] = useState<{ id: string; name: string } | null>(null)
  useOnPageChange(() => {
    setDeleteTarget(null)
    setRenameTarget(null)
  })

  // An answer may come late, when the dialog already asks about another collection, or when the
  // page already shows one.
  const latestIsOpen = useRef(isOpen)
  useLayoutEffect(() => {
    latestIsOpen.current = isOpen
  })
  const closeDelete = (target: RequestedCollection | null) =>
    setDeleteTarget((current) => (current === target ? null : current))
  const closeRename = () =>
    setRenameTarget((current) => (current === renameTarget ? null : current))

  const deleteCollection = async (target: RequestedCollection) => {
    const isDeleted = await deleteCollectionMutation
      .mutateAsync({ collectionId: target.id, isDraft: target.status === 'DRAFT' })
      .then(
        () => true,
        () => false,
      )
    // The dialog gives its place in the history back before another page takes one.
    flushSync(() => closeDelete(target))
    if (isDeleted && latestIsOpen.current(target)) await navigate(home)
  }

  const dialogs: CollectionDialogs = {
    deleteName: deleteTarget?.name ?? null,
    renameName: renameTarget?.name ?? null,
    isDeleting: deleteCollectionMutation.isPending,
    isRenaming: renameCollectionMutation.isPending,
    onCancelDelete: () => closeDelete(deleteTarget),
    onCancelRename: closeRename,
    onConfirmDelete: async () => {
      if (deleteTarget) await deleteCollection(deleteTarget)
    },
    onSubmitRename: async (name) => {
      if (renameTarget) await handleRenameCollection(renameTarget.id, name)
      closeRename()
    },
  }

  return {
    dialogs,
    requestDelete: (collection: RequestedCollection) => {
      // Nothing is lost with a failed one, so nobody is asked.
      if (collection.status === 'FAILED') void deleteCollection(collection)
      else setDeleteTarget(collection)
    },
    requestRename: ({ id, name }: RequestedCollection) => setRenameTarget({ id, name }),
  }
}
