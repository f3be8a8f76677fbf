/*
 * Serves both creating and renaming a folder with the same rename dialog, differing in texts,
 * validation and what is submitted. `dialog` decides whether it is open, and a held copy of it
 * decides which of the two forms is drawn. Submitting calls the folder list, and a finished submit
 * closes the dialog.
 */
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import type { FolderView, LibraryFolders } from '../library/index.ts'
import { MAX_NAME_LENGTH } from './name-length.ts'
import { RenameDialog } from './rename-dialog.tsx'
import { useHeldWhileClosing } from './use-held-while-closing.ts'

export type FolderNameTarget =
  | { kind: 'create' }
  | { kind: 'rename'; folder: Pick<FolderView, 'id' | 'name'> }

export type FolderNameDialogProps = {
  dialog: FolderNameTarget | null
  onClose: () => void
  folders: Pick<LibraryFolders, 'createFolder' | 'renameFolder'>
  onCreated?: (folderId: string) => void
}

/** Names a new folder or renames one. */
export function FolderNameDialog({ dialog, onClose, folders, onCreated }: FolderNameDialogProps) {
  const { t } = useTranslation()
  // Without the held target, a rename dialog would turn into the create form as soon as `dialog`
  // becomes null, while it is still closing.
  const target = useHeldWhileClosing(dialog !== null, dialog)
  const shared = {
    nested: true,
    open: dialog !== null,
    onOpenChange: onClose,
    maxLength: MAX_NAME_LENGTH,
    inputLabel: t('common:projects_page.folder.name_label'),
    inputPlaceholder: t('common:projects_page.folder.name_placeholder'),
  }

  // Both close the dialog even after a refusal, which the list of folders has reported by then.
  const create = async (name: string) => {
    // A refusal becomes undefined here, so the submit still counts as completed, but neither the
    // callback nor the success toast follows.
    const folderId = await folders.createFolder(name).catch(() => undefined)
    if (folderId === undefined) return
    onCreated?.(folderId)
    showToast({
      status: 'success',
      title: t('home:projects.folder_created'),
      description: t('home:projects.folder_created_description'),
    })
  }
  // Takes the folder first and the name later, as the dialog hands over nothing but the name. The
  // swallowed rejection lets the dialog close.
  const rename = (folderId: string) => (name: string) =>
    folders.renameFolder(folderId, name).catch(() => {})

  if (target?.kind === 'rename') {
    return (
      <RenameDialog
        {...shared}
        onSubmit={rename(target.folder.id)}
        currentValue={target.folder.name}
        validationType="non-empty-changed"
        title={t('common:projects_page.folder.rename_title')}
        submitLabel={t('common:save')}
      />
    )
  }
  // Also drawn, though closed, as long as there has been no target.
  return (
    <RenameDialog
      {...shared}
      onSubmit={create}
      validationType="non-empty"
      title={t('common:projects_page.folder.create_title')}
      submitLabel={t('common:create')}
    />
  )
}
