/*
 * Shows the rename or the delete dialog, depending on the kind of the one `action` it is given,
 * and neither when that is null. Both dialogs stay mounted, and closing either goes through
 * `onClose`, where the owner resets the action.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import type { FolderView, LibraryFolders } from '../library/index.ts'
import { ConfirmNameDialog } from './confirm-name-dialog.tsx'
import { FolderNameDialog } from './folder-name-dialog.tsx'
import { useHeldWhileClosing } from './use-held-while-closing.ts'

export type FolderAction = { kind: 'rename' | 'delete'; folder: Pick<FolderView, 'id' | 'name'> }

export type FolderActionDialogsProps = {
  action: FolderAction | null
  onClose: () => void
  folders: Pick<LibraryFolders, 'createFolder' | 'renameFolder' | 'deleteFolder'>
  onDeleted?: (folderId: string) => void
}

/** Renames or deletes the folder whose menu asked for it. */
export function FolderActionDialogs({
  action,
  onClose,
  folders,
  onDeleted,
}: FolderActionDialogsProps) {
  const { t } = useTranslation('workspace')
  // `action` is already null while the dialog closes; the held one keeps the folder's name in the
  // title until then.
  const shown = useHeldWhileClosing(action !== null, action)
  const renamed = useMemo(
    () => (action?.kind === 'rename' ? { kind: action.kind, folder: action.folder } : null),
    [action],
  )

  // Returns nothing to wait for, so the confirmation closes without the outcome. `onDeleted` is
  // called at once too, while the toast waits until the deletion has reported success.
  const deleteFolder = ({ id }: FolderAction['folder']) => {
    void folders.deleteFolder(id).then((isDeleted) => {
      if (isDeleted) showToast({ status: 'info', title: t('sidebar.folder_deleted') })
    })
    onDeleted?.(id)
  }

  return (
    <>
      <FolderNameDialog dialog={renamed} onClose={onClose} folders={folders} />
      <ConfirmNameDialog
        open={action?.kind === 'delete'}
        onOpenChange={onClose}
        onConfirm={() => action && deleteFolder(action.folder)}
        confirmValue=""
        title={t('sidebar.delete_folder_title', { name: shown?.folder.name })}
        description={t('sidebar.delete_folder_description')}
        confirmLabel={t('sidebar.delete')}
      />
    </>
  )
}
