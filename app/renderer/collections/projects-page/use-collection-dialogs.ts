import { useState } from 'react'

import type { CollectionDialogs, SidebarItem } from '../../shell/library/index.ts'
import type { ProjectsPageItems } from './use-projects-page-items.ts'

type NamedItem = Pick<SidebarItem, 'id' | 'name'>

type Actions = Pick<ProjectsPageItems, 'rename' | 'remove' | 'isRenaming' | 'isDeleting'>

/** Renames and deletes one project. Both dialogs close after the attempt, whatever came of it. */
export function useCollectionDialogs({ rename, remove, isRenaming, isDeleting }: Actions) {
  const [renamed, requestRename] = useState<NamedItem | null>(null)
  const [deleted, requestDelete] = useState<NamedItem | null>(null)
  // An answer may come late, when the dialog already asks about another project.
  const closeRename = () => requestRename((current) => (current === renamed ? null : current))
  const closeDelete = () => requestDelete((current) => (current === deleted ? null : current))
  const dialogs: CollectionDialogs = {
    renameName: renamed?.name ?? null,
    deleteName: deleted?.name ?? null,
    isRenaming,
    isDeleting,
    onCancelRename: closeRename,
    onCancelDelete: closeDelete,
    onSubmitRename: async (name) => {
      if (renamed) await rename(renamed.id, name)
      closeRename()
    },
    onConfirmDelete: async () => {
      if (deleted) await remove(deleted.id).catch(() => {})
      closeDelete()
    },
  }
  return { requestRename, requestDelete, dialogs }
}
