/*
 * Asks for files to go with the brief and shows those the conversation already has. The list hook
 * supplies stored and pending items; with neither there is a large drop area, otherwise a row of
 * chips with a tile for adding more, itself inside a drop area. Dropped and picked files both go
 * through add, which passes them on and then tells the parent.
 */
import { UploadIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { FileDropArea, showToast } from '../../design-system/index.ts'
import {
  MAX_CONVERSATION_RESOURCES,
  useConversationResources,
} from '../../features/conversations/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import {
  AddResourceTile,
  RESOURCE_DROP,
  ResourceChipRow,
  useAddResourceFiles,
  useConversationResourceList,
} from '../resources/index.ts'

export function ResourcesQuestion({
  thread: { conversationId, media },
  onAdded,
}: {
  thread: Conversation
  onAdded: () => void
}) {
  const { t } = useTranslation('assistant')
  const { resources, pendingItems } = useConversationResourceList(conversationId)
  const { addFiles } = useAddResourceFiles(conversationId)
  const { remove } = useConversationResources()
  // onAdded follows at once and waits for no upload: it reports that files were offered, not that
  // they arrived. Refused files go straight to addFiles and so do not trigger it.
  const add = (files: readonly File[]) => {
    addFiles(files)
    onAdded()
  }
  // Nobody awaits the removal, so its failure is caught here and ends in a toast instead of an
  // unhandled rejection.
  const removeResource = (mediaId: string) =>
    void remove
      .mutateAsync({ conversationId, mediaId })
      .catch(() => showToast({ status: 'danger', title: t('resources.change_failed') }))
  // Refused files take the same road, which says what is wrong with them.
  const drop = {
    ...RESOURCE_DROP,
    title: t('resources.drop_here'),
    onFileSelect: add,
    onFileReject: addFiles,
  }
  // Pending items count too: 0 stored and 1 pending already switch to the chip row. There a click
  // on the area is disabled, and picking is left to the add tile.
  return (
    <>
      <p className="mb-3 text-body-2 text-on-surface-muted">
        {t('brief_questions.resources_hint')}
      </p>
      {resources.length + pendingItems.length === 0 ? (
        <FileDropArea {...drop} className="*:rounded-extra-large *:p-5">
          <div className="flex flex-col items-center text-center">
            <UploadIcon aria-hidden className="mb-2 size-5 text-on-surface-muted" />
            <p className="text-body-2 font-semibold">{t('brief_questions.resources_drop')}</p>
            <p className="text-caption text-on-surface-muted">
              {t('brief_questions.resources_kinds', { max: MAX_CONVERSATION_RESOURCES })}
            </p>
          </div>
        </FileDropArea>
      ) : (
        <FileDropArea {...drop} borderless disableClick data-testid="brief-question-resources">
          <ResourceChipRow
            testId="brief-question-resource"
            resources={resources}
            pendingItems={pendingItems}
            media={media}
            onRemove={removeResource}
          >
            <AddResourceTile onFilesPicked={add} />
          </ResourceChipRow>
        </FileDropArea>
      )}
    </>
  )
}
