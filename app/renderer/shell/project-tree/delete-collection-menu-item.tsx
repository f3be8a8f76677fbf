/*
 * Renders the delete entry of a menu in one of two forms. While something is being generated the
 * entry is disabled and followed by the reason; otherwise choosing it calls `onDelete`.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'

import { DropdownMenuItem, DropdownMenuLabel } from '../../design-system/index.ts'

export type DeleteCollectionMenuItemProps = { isGenerating: boolean; onDelete: () => void }

/** What is still being made cannot be deleted; the item then says so. */
export function DeleteCollectionMenuItem({
  isGenerating,
  onDelete,
}: DeleteCollectionMenuItemProps) {
  const { t } = useTranslation()
  // Ties the reason to the disabled entry for screen readers. A generated id keeps several such
  // items on one page apart.
  const reasonId = useId()
  if (!isGenerating) {
    return (
      <DropdownMenuItem className="text-error" onSelect={onDelete}>
        {t('workspace:sidebar.delete')}
      </DropdownMenuItem>
    )
  }
  return (
    <>
      <DropdownMenuItem disabled aria-describedby={reasonId} className="text-error">
        {t('workspace:sidebar.delete')}
      </DropdownMenuItem>
      <DropdownMenuLabel id={reasonId} className="max-w-60 pt-0 pb-2">
        {t('shared:delete_while_running')}
      </DropdownMenuLabel>
    </>
  )
}
