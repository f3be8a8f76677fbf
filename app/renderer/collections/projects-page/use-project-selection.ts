import { useState } from 'react'

import type { LibraryFolders } from '../../shell/library/index.ts'

type SelectionActions = {
  moveToFolder: LibraryFolders['moveToFolder']
  remove: (collectionId: string) => Promise<void>
}

/** The projects that are checked, in the order they were, and what can be done with all of them. */
export function useProjectSelection({ moveToFolder, remove }: SelectionActions) {
  const [checkedIds, setCheckedIds] = useState<readonly string[]>([])
  const [isConfirmingDelete, setConfirmingDelete] = useState(false)
  const uncheck = (gone: ReadonlySet<string>) =>
    setCheckedIds((ids) => ids.filter((id) => !gone.has(id)))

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

    remove: async (id: string): Promise<void> => {
      await remove(id)
      uncheck(new Set([id]))
    },

    /** What could not be deleted stays checked, for another try. */
    deleteAll: async (): Promise<void> => {
      const answers = await Promise.allSettled(checkedIds.map(remove))
      const gone = checkedIds.filter((_, index) => answers[index]!.status === 'fulfilled')
      const hasFailures = gone.length < checkedIds.length
      // Together, so that the question does not ask about none while it closes.
      if (!hasFailures) setConfirmingDelete(false)
      uncheck(new Set(gone))
      if (hasFailures) throw new Error('Some projects could not be deleted')
    },
  }
}

export type ProjectSelection = ReturnType<typeof useProjectSelection>
