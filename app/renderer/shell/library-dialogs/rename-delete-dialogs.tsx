/*
 * Draws both dialogs of a collection purely from the given state, holding none of its own. A name
 * that is null means closed, and any other value opens the dialog concerned. Deleting asks for no
 * typed name, just for the confirmation.
 */
import { useTranslation } from 'react-i18next'

import type { CollectionDialogs } from '../library/index.ts'
import { ConfirmNameDialog } from './confirm-name-dialog.tsx'
import { MAX_NAME_LENGTH } from './name-length.ts'
import { RenameDialog } from './rename-dialog.tsx'

/** The rename and delete dialogs of a collection, as `useCollectionActions` drives them. */
export function RenameDeleteDialogs({
  deleteName,
  renameName,
  isDeleting,
  isRenaming,
  onCancelDelete,
  onCancelRename,
  onConfirmDelete,
  onSubmitRename,
}: CollectionDialogs) {
  const { t } = useTranslation('common', { keyPrefix: 'projects_page' })
  // The other `t` looks up its keys below `projects_page`, where the shared word for saving isn't
  // found.
  const { t: common } = useTranslation('common')
  // The name to delete only opens its dialog and isn't shown; the name to rename also fills the
  // field.
  return (
    <>
      <RenameDialog
        nested
        open={renameName !== null}
        onOpenChange={onCancelRename}
        onSubmit={onSubmitRename}
        currentValue={renameName ?? ''}
        isLoading={isRenaming}
        maxLength={MAX_NAME_LENGTH}
        validationType="non-empty-changed"
        title={t('rename_collection.title')}
        inputLabel={t('rename_collection.name_label')}
        inputPlaceholder={t('rename_collection.name_placeholder')}
        submitLabel={common('save')}
      />
      <ConfirmNameDialog
        nested
        open={deleteName !== null}
        onOpenChange={onCancelDelete}
        onConfirm={onConfirmDelete}
        confirmValue=""
        isLoading={isDeleting}
        title={t('delete_collection.title')}
        description={t('delete_collection.description')}
        confirmLabel={t('delete_collection.delete')}
      />
    </>
  )
}
