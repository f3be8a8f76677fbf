import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { RenameDialog } from '../../shell/library-dialogs/index.ts'
import { RowMenu } from '../cards/index.ts'
import { type CollectionScreen, MAX_COLLECTION_NAME_LENGTH } from '../screen/index.ts'

export function CollectionHeaderMenu({ screen }: { screen: CollectionScreen }) {
  const { t } = useTranslation()
  const [isRenaming, setRenaming] = useState(false)
  return (
    <>
      <RowMenu
        size="sm"
        triggerClassName="size-8 min-w-8"
        ariaLabel={t('collection_v2:header.more')}
        items={[
          { label: t('collection_v2:header.rename'), onSelect: () => setRenaming(true) },
          {
            label: t('collection_v2:header.move_to_folder'),
            onSelect: () => screen.setDialog('move'),
          },
          {
            label: t('collection_v2:header.delete'),
            onSelect: () => screen.setDialog('delete'),
            isDanger: true,
          },
        ]}
      />
      <RenameDialog
        open={isRenaming}
        onOpenChange={setRenaming}
        onSubmit={screen.rename}
        currentValue={screen.collection.name}
        inputPlaceholder={screen.collection.name}
        validationType="non-empty-changed"
        maxLength={MAX_COLLECTION_NAME_LENGTH}
        title={t('collection_v2:header.rename')}
        inputLabel={t('workspace:project.name_label')}
        submitLabel={t('workspace:project.rename_submit')}
      />
    </>
  )
}
