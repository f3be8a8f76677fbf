/*
 * Gathers the dialogs of the projects page into one block of elements and returns the functions
 * that open them. A single folder picker serves both one project and the whole selection, and a
 * flag set just before it opens decides where the chosen folder goes. Renaming and deleting one
 * project run through useCollectionDialogs, while the question about the selection follows state
 * kept in the selection itself. The caller has to render the elements, or the request functions
 * have nothing to show.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  ConfirmNameDialog,
  MAX_NAME_LENGTH,
  RenameDeleteDialogs,
  RenameDialog,
  useFolderDialogs,
  useHeldWhileClosing,
} from '../../shell/library-dialogs/index.ts'
import { useCollectionDialogs } from './use-collection-dialogs.ts'
import type { ProjectSelection } from './use-project-selection.ts'
import type { ProjectsPageItems } from './use-projects-page-items.ts'

/** Everything that the page asks before it acts, and how its parts open the questions. */
export function useProjectsDialogs(library: ProjectsPageItems, selection: ProjectSelection) {
  const { createFolder, moveToFolder, parentOf } = library.folders
  const { requestRename, requestDelete, dialogs } = useCollectionDialogs(library)
  // Both openers below set this, so a value left from the last time can't send a later choice to
  // the wrong projects.
  const [isMovingSelection, setMovingSelection] = useState(false)
  const folderDialogs = useFolderDialogs(library.folders, (id, folderId) => {
    // The id passed in is ignored here, because moveAll goes through the checked ids itself and
    // then unchecks them.
    if (isMovingSelection) selection.moveAll(folderId)
    else void moveToFolder(id, folderId)
  })
  const { newFolder, requestFolderAction, requestFolderFor } = folderDialogs

  const elements = (
    <>
      <RenameDeleteDialogs {...dialogs} />
      {folderDialogs.elements}
      <NewFolderDialog
        isOpen={newFolder.isOpen}
        onCreate={async (name) => newFolder.onCreated(await createFolder(name))}
        onClose={newFolder.onClose}
      />
      <DeleteSelectionDialog selection={selection} />
    </>
  )
  return {
    requestRename,
    requestDelete,
    requestFolderAction,
    requestFolderFor,
    // The picker is told which folder the project lies in now, or null when parentOf has no entry
    // for it.
    requestMove: (projectId: string) => {
      setMovingSelection(false)
      folderDialogs.requestMove({ projectId, folderId: parentOf.get(projectId) ?? null })
    },
    requestSelectionMove: () => {
      setMovingSelection(true)
      // The picker takes one project, so the first checked one is named for all of them. At least
      // one must be checked, since the assertion only quiets the compiler about an empty list.
      folderDialogs.requestMove({ projectId: selection.checkedIds[0]!, folderId: null })
    },
    elements,
  }
}

type NewFolderDialogProps = {
  isOpen: boolean
  /**
   * When createFolder rejects, newFolder.onCreated is skipped, so what follows a new folder runs
   * only once there is one.
   */
  onCreate: (name: string) => Promise<void>
  onClose: () => void
}

/** Unlike the sidebar's, it stays open after a refusal, for another try. */
function NewFolderDialog({ isOpen, onCreate, onClose }: NewFolderDialogProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'projects' })
  return (
    <RenameDialog
      nested
      open={isOpen}
      onOpenChange={onClose}
      onSubmit={onCreate}
      maxLength={MAX_NAME_LENGTH}
      validationType="non-empty"
      title={t('new_folder')}
      inputLabel={t('folder_name')}
      inputPlaceholder={t('folder_name')}
      submitLabel={t('create')}
    />
  )
}

/**
 * deleteAll waits for every deletion and rejects if even one failed, so the dialog hears of a
 * partial failure only at the end.
 */
function DeleteSelectionDialog({ selection }: { selection: ProjectSelection }) {
  const { t } = useTranslation('workspace')
  const { isConfirmingDelete, setConfirmingDelete, checkedIds, deleteAll } = selection
  // None is left for a moment before the question closes.
  const isAsking = isConfirmingDelete && checkedIds.length > 0
  // Deleting 3 projects can empty checkedIds while the dialog is still open. isAsking is false by
  // then, so the 0 doesn't arrive as a number being asked about.
  const count = useHeldWhileClosing(isAsking, checkedIds.length)
  return (
    <ConfirmNameDialog
      open={isConfirmingDelete}
      onOpenChange={setConfirmingDelete}
      onConfirm={deleteAll}
      confirmValue=""
      title={t('projects.delete_many_title', { count })}
      description={t('projects.delete_many_description')}
      confirmLabel={t('sidebar.delete')}
    />
  )
}
