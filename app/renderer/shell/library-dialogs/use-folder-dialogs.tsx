import { useState } from 'react'

import type { LibraryFolders } from '../library/index.ts'
import { useOnPageChange } from '../use-on-page-change.ts'
import { type FolderAction, FolderActionDialogs } from './folder-action-dialogs.tsx'
import {
  MoveToFolderPicker,
  type MoveToFolderPickerProps,
  type MoveTarget,
} from './move-to-folder-picker.tsx'

/**
 * What a list of projects asks about its folders. The list itself draws the question for the name
 * of a new folder, from `newFolder`: each words it in its own way.
 */
export function useFolderDialogs(
  library: LibraryFolders,
  onMove: MoveToFolderPickerProps['onMove'] = library.moveToFolder,
) {
  const [folderAction, requestFolderAction] = useState<FolderAction | null>(null)
  const [moveTarget, requestMove] = useState<MoveTarget | null>(null)
  // What the folder that is being named will hold; null while none is.
  const [newFolderIds, requestFolderFor] = useState<readonly string[] | null>(null)
  useOnPageChange(() => {
    requestFolderAction(null)
    requestMove(null)
    requestFolderFor(null)
  })

  const newFolder = {
    isOpen: newFolderIds !== null,
    onCreated: (folderId: string) => {
      for (const id of newFolderIds ?? []) void library.moveToFolder(id, folderId)
      requestMove((target) => target && { ...target, folderId })
    },
    onClose: () => requestFolderFor(null),
  }

  const elements = (
    <>
      <MoveToFolderPicker
        target={moveTarget}
        folders={library.folders}
        onMove={onMove}
        onCreateFolder={() => requestFolderFor([])}
        onClose={() => requestMove(null)}
      />
      <FolderActionDialogs
        action={folderAction}
        folders={library}
        onClose={() => requestFolderAction(null)}
      />
    </>
  )
  return { requestFolderAction, requestMove, requestFolderFor, newFolder, elements }
}
