import { useTranslation } from 'react-i18next'

import { ResponsiveConfirmDialog } from '../../design-system/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import { MoveToFolderDialog } from './move-to-folder-dialog.tsx'
import { ShareDialog } from './share-dialog.tsx'

export function CollectionDialogs({ screen }: { screen: CollectionScreen }) {
  const { t } = useTranslation('common')
  const stateOf = (dialog: CollectionScreen['dialog']) => ({
    open: screen.dialog === dialog,
    onOpenChange: (open: boolean) => screen.setDialog(open ? dialog : null),
  })
  return (
    <>
      {screen.share && <ShareDialog {...stateOf('share')} {...screen.share} />}
      <MoveToFolderDialog {...stateOf('move')} collectionId={screen.collection.id} />
      <ResponsiveConfirmDialog
        {...stateOf('delete')}
        status="danger"
        title={t('projects_page.delete_collection.title')}
        description={t('projects_page.delete_collection.description')}
        confirmLabel={t('projects_page.delete_collection.delete')}
        cancelLabel={t('cancel')}
        closeLabel={t('close')}
        isConfirming={screen.isDeleting}
        onConfirm={() => void screen.deleteCollection()}
      />
    </>
  )
}
