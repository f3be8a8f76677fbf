import { useState } from 'react'

import { type Collection, type LibraryFolders, useCollectionActions } from '../library/index.ts'
import {
  type FolderAction,
  FolderActionDialogs,
  FolderNameDialog,
  type FolderNameTarget,
  MoveToFolderPicker,
  type MoveTarget,
  RenameDeleteDialogs,
} from '../library-dialogs/index.ts'

const CREATE_FOLDER: FolderNameTarget = { kind: 'create' }

/** Everything that the tree asks before it acts, and how its rows open the questions. */
export function useTreeDialogs(
  library: LibraryFolders,
  isActive: (collection: Pick<Collection, 'id' | 'conversationId'>) => boolean,
) {
  const { folders, moveToFolder } = library
  const { dialogs, requestDelete, requestRename } = useCollectionActions(isActive)
  const [folderAction, requestFolderAction] = useState<FolderAction | null>(null)
  const [moveTarget, requestMove] = useState<MoveTarget | null>(null)
  // What the folder that is being named will hold; null while none is.
  const [newFolderIds, requestFolderFor] = useState<readonly string[] | null>(null)

  const fillNewFolder = (folderId: string) => {
    for (const id of newFolderIds ?? []) void moveToFolder(id, folderId)
    requestMove((target) => target && { ...target, folderId })
  }

  const elements = (
    <>
      <RenameDeleteDialogs {...dialogs} />
      <MoveToFolderPicker
        target={moveTarget}
        folders={folders}
        onMove={moveToFolder}
        onCreateFolder={() => requestFolderFor([])}
        onClose={() => requestMove(null)}
      />
      <FolderActionDialogs
        action={folderAction}
        folders={library}
        onClose={() => requestFolderAction(null)}
      />
      <FolderNameDialog
        dialog={newFolderIds && CREATE_FOLDER}
        folders={library}
        onCreated={fillNewFolder}
        onClose={() => requestFolderFor(null)}
      />
    </>
  )
  return {
    requestDelete,
    requestRename,
    requestFolderAction,
    requestMove,
    requestFolderFor,
    elements,
  }
}
