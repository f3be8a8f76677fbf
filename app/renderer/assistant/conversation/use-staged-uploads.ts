import { useEffect, useRef, useState } from 'react'

import { isAttachmentFailed, useSharedAttachments } from '../../features/attachments/index.ts'
import {
  isBatchSettled,
  itemsOf,
  textMessageOf,
  useConversationSender,
  useConversationUploads,
  useUploadFailureToast,
} from '../../features/conversations/index.ts'
import { type FileWithHandle, trackLocalMediaAdded } from '../../features/uploads/index.ts'

export type StagedUploads = ReturnType<typeof useStagedUploads>

/**
 * Files that wait in the composer, and the sending of a text with them. In the desktop application
 * they stay on this computer until they are sent; elsewhere they upload meanwhile.
 */
export function useStagedUploads(conversationId: string) {
  const uploads = useConversationUploads()
  const shared = useSharedAttachments()!
  const { send } = useConversationSender()
  const showFailure = useUploadFailureToast()
  const [itemIds, setItemIds] = useState<readonly string[]>([])
  const told = useRef(new Set<string>())
  const items = itemsOf(itemIds, uploads.items)
  const hasLocalFiles = !shared.stagedOf(conversationId).every(isAttachmentFailed)

  useEffect(() => {
    for (const { id, file, state } of items) {
      if (state.status !== 'failed' || told.current.has(id)) continue
      told.current.add(id)
      showFailure(file.name, state.code)
    }
  })

  // A text must overtake neither the videos it speaks of nor a text that waits for them.
  const mustWait =
    items.length > 0 ||
    shared.isSendingTo(conversationId) ||
    uploads.queuedMessages.has(conversationId) ||
    uploads.batches.some(
      (batch) => batch.status === 'waiting' && !isBatchSettled(batch, uploads.items),
    )

  return {
    items,
    hasFiles: items.length > 0 || hasLocalFiles,
    stage(files: readonly (File | FileWithHandle)[]): void {
      if (shared.local.isAvailable)
        return shared.local.attachFiles(
          files.map((given) => ('file' in given ? given.file : given)),
        )
      const added = uploads.enqueue(files)
      trackLocalMediaAdded(added.map(({ file }) => file))
      setItemIds((earlier) => [...earlier, ...added.map(({ id }) => id)])
    },
    remove(itemId: string): void {
      uploads.cancel(itemId)
      setItemIds((earlier) => earlier.filter((id) => id !== itemId))
    },
    sendWith(text: string): void {
      if (hasLocalFiles) return shared.sendStaged(conversationId, text)
      uploads.addBatch(conversationId, items, { shouldReply: !text })
      setItemIds([])
      if (text && (mustWait || !send(textMessageOf(text)))) shared.holdText(conversationId, text)
    },
  }
}
