import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import {
  isUploadFailed,
  itemsOf,
  MAX_CONVERSATION_RESOURCES,
  useConversationQuery,
  useConversationUploads,
} from '../../features/conversations/index.ts'
import { isVisualMediaFile } from '../../features/uploads/index.ts'

export function useConversationResourceList(conversationId: string) {
  const { data: conversation } = useConversationQuery(conversationId)
  const { resourceUploads, items } = useConversationUploads()
  const resources = conversation?.resources ?? []
  const pendingIds = resourceUploads
    .filter(({ outcome }) => outcome === 'pending')
    .map(({ itemId }) => itemId)
  const pendingItems = itemsOf(pendingIds, items).filter(
    (item) => !isUploadFailed(item) && !resources.some(({ mediaId }) => mediaId === item.mediaId),
  )
  return { resources, pendingItems, isRunActive: Boolean(conversation?.activeRunId) }
}

const isHeicFile = ({ type, name }: File): boolean =>
  /^image\/hei[cf](-sequence)?$/i.test(type) || /(^|\.)hei[cf]$/i.test(name)

export function useAddResourceFiles(conversationId: string) {
  const { t } = useTranslation('assistant', { keyPrefix: 'resources' })
  const { resources, pendingItems } = useConversationResourceList(conversationId)
  const { attachResources } = useConversationUploads()
  const room = MAX_CONVERSATION_RESOURCES - resources.length - pendingItems.length

  const toastFull = () =>
    void showToast({ status: 'danger', title: t('full', { max: MAX_CONVERSATION_RESOURCES }) })
  const refuse = (key: 'heic' | 'wrong_type', files: File[]) => {
    const names = files.map(({ name }) => name).join(', ')
    if (files.length > 0) showToast({ status: 'danger', title: t(key, { names }) })
  }
  const addFiles = (files: readonly File[]) => {
    const accepted = files.filter(isVisualMediaFile)
    const refused = files.filter((file) => !accepted.includes(file))
    refuse('heic', refused.filter(isHeicFile))
    refuse(
      'wrong_type',
      refused.filter((file) => !isHeicFile(file)),
    )
    if (accepted.length > Math.max(0, room)) toastFull()
    if (accepted.length > 0 && room > 0) attachResources(accepted.slice(0, room))
  }
  return { addFiles, room, toastFull }
}
