/*
 * Joins the dialogs for collections and for folders into one piece of markup, and returns it with
 * the functions that open them. The caller has to render the elements for a question to appear.
 * The state of the new-folder dialog is used up here and is not passed on with the other folder
 * requests.
 */
import {
  FolderNameDialog,
  type FolderNameTarget,
  RenameDeleteDialogs,
  useFolderDialogs,
} from '../library-dialogs/index.ts'
import { type Collection, type LibraryFolders, useCollectionActions } from '../library/index.ts'

/**
 * Made once, so that the dialog gets the same object on every render while it is open.
 */
const CREATE_FOLDER: FolderNameTarget = { kind: 'create' }

/** Everything that the tree asks before it acts, and how its rows open the questions. */
export function useTreeDialogs(
  library: LibraryFolders,
  isActive: (collection: Pick<Collection, 'id' | 'conversationId'>) => boolean,
) {
  const { dialogs, requestDelete, requestRename } = useCollectionActions(isActive)
  const { newFolder, elements: folderDialogs, ...folderRequests } = useFolderDialogs(library)

  const elements = (
    <>
      <RenameDeleteDialogs {...dialogs} />
      {folderDialogs}
      <FolderNameDialog
        dialog={newFolder.isOpen ? CREATE_FOLDER : null}
        folders={library}
        onCreated={newFolder.onCreated}
        onClose={newFolder.onClose}
      />
    </>
  )
  return { requestDelete, requestRename, ...folderRequests, elements }
}
