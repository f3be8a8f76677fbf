import { useQueryClient } from '@tanstack/react-query'

import type { OutgoingMessage } from '../../foundation/api/index.ts'
import { canRetryAttachment, useSharedAttachments } from '../attachments/index.ts'
import { useConversationSender, useConversationUploads } from './conversation-provider.tsx'
import { appendQueuedText } from './turns/queued-text.ts'
import { clearTurn } from './turns/turn-state.ts'
import { canRetryUpload, itemsOf } from './uploads/upload-status.ts'

/**
 * Sends a message that went out in vain once more. What failed of the files beside it is tried again
 * first, so that the words do not arrive without the video that they speak of.
 */
export function useResend(conversationId: string): (message: OutgoingMessage) => void {
  const uploads = useConversationUploads()
  const shared = useSharedAttachments()
  const { send } = useConversationSender()
  const cache = useQueryClient()

  return (message) => {
    const { batches, items, queuedMessages } = uploads
    const attachments = shared?.sendingOf(conversationId).filter(canRetryAttachment) ?? []
    const files = batches.flatMap(({ itemIds }) => itemsOf(itemIds, items)).filter(canRetryUpload)
    const posts = batches.filter(({ status }) => status === 'failed')
    if (attachments.length + files.length + posts.length === 0) {
      send(message)
      return
    }
    for (const attachment of attachments) shared?.local.retry(attachment, false)
    for (const { id } of files) uploads.retry(id)
    for (const { id } of posts) uploads.retryBatch(id)
    const later = queuedMessages.get(conversationId)?.parts ?? []
    uploads.queueMessage(
      conversationId,
      later.reduce(
        (queued, part) => (part.type === 'text' ? appendQueuedText(queued, part.text) : queued),
        message,
      ),
    )
    clearTurn(cache, conversationId)
  }
}
