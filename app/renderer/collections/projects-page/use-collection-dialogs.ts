import { useState } from 'react'

import type { CollectionDialogs, SidebarItem } from '../../shell/library/index.ts'
import type { ProjectsPageItems } from './use-projects-page-items.ts'

type NamedItem = Pick<SidebarItem, 'id' | 'name'>

type Actions = Pick<ProjectsPageItems, 'rename' | 'remove' | 'isRenaming' | 'isDeleting'>

/** Renames and deletes one project. Both dialogs close after the attempt, whatever came of it. */
export function useCollectionDialogs({ rename, remove, isRenaming, isDeleting }: Actions) {
  const [renamed, requestRename] = useState<NamedItem | null>(null)
  const [deleted, requestDelete] = useState<NamedItem | null>(null)
  const dialogs: CollectionDialogs = {
    renameName: renamed?.name ?? null,
    deleteName: deleted?.name ?? null,
    isRenaming,
    isDeleting,
    onCancelRename: () => requestRename(null),
    onCancelDelete: () => requestDelete(null),
    onSubmitRename: async (name) => {
      if (renamed) await rename(renamed.id, name)
      requestRename(null)
    },
    onConfirmDelete: async () => {
      if (deleted) await remove(deleted.id).catch(() => {})
      requestDelete(null)
    },
  }
  return { requestRename, requestDelete, dialogs }
}
