import { useEffect, useRef, useState } from 'react'

import { useSharedAttachments } from '../../features/attachments/index.ts'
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

/** Files that upload while they wait in the composer, and the sending of a text with them. */
export function useStagedUploads(conversationId: string) {
  const uploads = useConversationUploads()
  const shared = useSharedAttachments()!
  const { send } = useConversationSender()
  const showFailure = useUploadFailureToast()
  const [itemIds, setItemIds] = useState<readonly string[]>([])
  const told = useRef(new Set<string>())
  const items = itemsOf(itemIds, uploads.items)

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
    hasFiles: items.length > 0,
    stage(files: readonly (File | FileWithHandle)[]): void {
      const added = uploads.enqueue(files)
      trackLocalMediaAdded(added.map(({ file }) => file))
      setItemIds((earlier) => [...earlier, ...added.map(({ id }) => id)])
    },
    remove(itemId: string): void {
      uploads.cancel(itemId)
      setItemIds((earlier) => earlier.filter((id) => id !== itemId))
    },
    sendWith(text: string): void {
      uploads.addBatch(conversationId, items, { shouldReply: !text })
      setItemIds([])
      if (text && (mustWait || !send(textMessageOf(text)))) shared.holdText(conversationId, text)
    },
  }
}
