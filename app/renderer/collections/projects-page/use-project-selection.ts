import { useMemo, useState } from 'react'

import type { LibraryFolders, SidebarItem } from '../../shell/library/index.ts'

type SelectionSource = {
  items: readonly SidebarItem[]
  moveToFolder: LibraryFolders['moveToFolder']
  remove: (collectionId: string) => Promise<void>
}

/** The projects that are checked, in the order they were, and what can be done with all of them. */
export function useProjectSelection({ items, moveToFolder, remove }: SelectionSource) {
  const [everCheckedIds, setCheckedIds] = useState<readonly string[]>([])
  const [isConfirmingDelete, setConfirmingDelete] = useState(false)
  // Projects are deleted elsewhere as well, in the sidebar or on another computer.
  const checkedIds = useMemo(() => {
    const ids = new Set(items.map(({ id }) => id))
    return everCheckedIds.filter((id) => ids.has(id))
  }, [items, everCheckedIds])

  return {
    checkedIds,
    isSelecting: checkedIds.length > 0,
    toggle: (id: string) =>
      setCheckedIds((ids) =>
        ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id],
      ),
    clear: () => setCheckedIds([]),
    isConfirmingDelete,
    setConfirmingDelete,

    moveAll: (folderId: string | null): void => {
      for (const id of checkedIds) void moveToFolder(id, folderId)
      setCheckedIds([])
    },

    /** What could not be deleted stays checked, for another try. */
    deleteAll: async (): Promise<void> => {
      const answers = await Promise.allSettled(checkedIds.map(remove))
      if (answers.some(({ status }) => status === 'rejected')) {
        throw new Error('Some projects could not be deleted')
      }
    },
  }
}

export type ProjectSelection = ReturnType<typeof useProjectSelection>
