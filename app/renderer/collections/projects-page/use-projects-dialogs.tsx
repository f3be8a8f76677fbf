import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  ConfirmNameDialog,
  type FolderAction,
  FolderActionDialogs,
  MAX_NAME_LENGTH,
  MoveToFolderPicker,
  type MoveTarget,
  RenameDeleteDialogs,
  RenameDialog,
  useHeldWhileClosing,
} from '../../shell/library-dialogs/index.ts'
import { useCollectionDialogs } from './use-collection-dialogs.ts'
import type { ProjectSelection } from './use-project-selection.ts'
import type { ProjectsPageItems } from './use-projects-page-items.ts'

/** Everything that the page asks before it acts, and how its parts open the questions. */
export function useProjectsDialogs(library: ProjectsPageItems, selection: ProjectSelection) {
  const { folders, moveToFolder } = library.folders
  const { requestRename, requestDelete, dialogs } = useCollectionDialogs(library)
  const [folderAction, requestFolderAction] = useState<FolderAction | null>(null)
  const [moved, setMoved] = useState<(MoveTarget & { isSelection: boolean }) | null>(null)
  // What the folder that is being named will hold; null while none is.
  const [newFolderIds, requestFolderFor] = useState<readonly string[] | null>(null)

  const createFolder = async (name: string) => {
    const folderId = await library.folders.createFolder(name)
    for (const id of newFolderIds ?? []) void moveToFolder(id, folderId)
    setMoved((target) => target && { ...target, folderId })
  }

  const elements = (
    <>
      <RenameDeleteDialogs {...dialogs} />
      <MoveToFolderPicker
        target={moved}
        folders={folders}
        onMove={(id, folderId) => {
          if (moved?.isSelection) selection.moveAll(folderId)
          else void moveToFolder(id, folderId)
        }}
        onCreateFolder={() => requestFolderFor([])}
        onClose={() => setMoved(null)}
      />
      <FolderActionDialogs
        action={folderAction}
        folders={library.folders}
        onClose={() => requestFolderAction(null)}
      />
      <NewFolderDialog
        isOpen={newFolderIds !== null}
        onCreate={createFolder}
        onClose={() => requestFolderFor(null)}
      />
      <DeleteSelectionDialog selection={selection} />
    </>
  )
  return {
    requestRename,
    requestDelete,
    requestFolderAction,
    requestFolderFor,
    requestMove: (projectId: string) =>
      setMoved({
        projectId,
        folderId: library.folders.parentOf.get(projectId) ?? null,
        isSelection: false,
      }),
    requestSelectionMove: () =>
      setMoved({ projectId: selection.checkedIds[0]!, folderId: null, isSelection: true }),
    elements,
  }
}

type NewFolderDialogProps = {
  isOpen: boolean
  onCreate: (name: string) => Promise<void>
  onClose: () => void
}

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

function DeleteSelectionDialog({ selection }: { selection: ProjectSelection }) {
  const { t } = useTranslation('workspace')
  const { isConfirmingDelete, setConfirmingDelete, checkedIds, deleteAll } = selection
  // None is left for a moment before the question closes.
  const isAsking = isConfirmingDelete && checkedIds.length > 0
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
